#pragma once

namespace Haptics {
enum class Kind { Selection, Light, Medium, Heavy, Success, Warning, Failure };

struct Output {
    virtual ~Output() = default;
    virtual void Play(Kind kind) = 0;
};
void Attach(Output* output);

void Play(Kind kind);
inline void Impact(bool heavy) { Play(heavy ? Kind::Heavy : Kind::Medium); }
inline void Selection() { Play(Kind::Selection); }
void ResetStatics();
} // namespace Haptics
