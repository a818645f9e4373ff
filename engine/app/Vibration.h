#pragma once

#include <memory>

// Short pulses that the player feels. Whatever the device refuses is thrown with its reason.
class Vibration {
public:
    enum class Effect { Click = 0, DoubleClick = 1, Tick = 2, HeavyClick = 5 }; // the numbers phones give them

    virtual ~Vibration() = default;

    // The device's motor; one that does nothing where there is none.
    static std::unique_ptr<Vibration> Open();

    // False when the device has no such effect of its own: then a pulse does.
    virtual bool Play(Effect effect) = 0;
    // Strength 1..255; motors that know only one take that.
    virtual void Pulse(int milliseconds, int strength) = 0;
};

class NoVibration final : public Vibration {
public:
    bool Play(Effect) override { return false; }
    void Pulse(int, int) override {}
};
