#pragma once

#include <memory>

// Short vibrations of the device. When the device refuses one, an exception tells the reason.
class Vibration {
public:
    enum class Effect { Click = 0, DoubleClick = 1, Tick = 2, HeavyClick = 5 }; // the numbers that phones use for them

    virtual ~Vibration() = default;

    // Opens the device's vibration motor, or one that does nothing where there is none.
    static std::unique_ptr<Vibration> Open();

    // Returns false when the device has no such effect. Then use Pulse instead.
    virtual bool Play(Effect effect) = 0;
    // The strength ranges from 1 to 255; motors with a single strength ignore it.
    virtual void Pulse(int milliseconds, int strength) = 0;
};

class NoVibration final : public Vibration {
public:
    bool Play(Effect) override { return false; }
    void Pulse(int, int) override {}
};
