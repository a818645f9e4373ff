#pragma once

#include <memory>

// The device's vibration motor. Throws an exception with the reason when the device refuses to vibrate.
class Vibration {
public:
    // The predefined vibrations, with the numbers by which phones know them.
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
