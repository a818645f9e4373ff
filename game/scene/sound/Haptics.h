#pragma once

#include <memory>

class Vibration;

// Short pulses in the player's hand. Too many at once would be a buzz, so some are dropped.
namespace Haptics {
enum class Kind { Selection, Light, Medium, Heavy, Success, Warning, Failure };

void Play(Kind kind);
inline void Impact(bool heavy) { Play(heavy ? Kind::Heavy : Kind::Medium); }
inline void Selection() { Play(Kind::Selection); }

// For tests: feels every call in place of the device's motor.
struct Output {
    virtual ~Output() = default;
    virtual void Play(Kind kind) = 0;
};
void Attach(Output* output);
// Another motor than the device's own.
void Use(std::unique_ptr<Vibration> motor);
void ResetStatics();
} // namespace Haptics
