#pragma once

#include <memory>

// Short vibrations of the device. When the device refuses one, an exception tells the reason.
class Vibration {
public:
    // The numbers by which phones know these effects.
    enum class Effect { Click = 0, DoubleClick = 1, Tick = 2, HeavyClick = 5 };

    virtual ~Vibration() = default;

    // Opens the device's vibration motor, or one that does nothing where there is none.
    static std::unique_ptr<Vibration> Open();

    // Plays a predefined vibration. Returns false when the device has no such effect. Then use Pulse instead.
    virtual bool Play(Effect effect) = 0;
    // Vibrates with a strength from 1 to 255. Motors with a single strength ignore it.
    virtual void Pulse(int milliseconds, int strength) = 0;
};

class NoVibration final : public Vibration {
public:
    bool Play(Effect) override { return false; }
    void Pulse(int, int) override {}
};
