#pragma once

#include <memory>

class Vibration;

// Short vibrations. Some are dropped when they follow each other too closely, which would feel like a buzz.
namespace Haptics {
enum class Kind { Selection, Light, Medium, Heavy, Success, Warning, Failure };

void Play(Kind kind);
inline void Impact(bool heavy) { Play(heavy ? Kind::Heavy : Kind::Medium); }
inline void Selection() { Play(Kind::Selection); }

// A stand-in for tests that receives every call in place of the device's motor.
struct Output {
    virtual ~Output() = default;
    virtual void Play(Kind kind) = 0;
};
void Attach(Output* output);
// Replaces the device's vibration motor.
void Use(std::unique_ptr<Vibration> motor);
void ResetStatics();
} // namespace Haptics
