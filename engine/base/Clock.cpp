/*
 * Keeps the game's time in one shared state, which moves on once per frame. Both forms of Advance
 * work out how long the frame lasted and leave it to Step to add this to the scaled and unscaled
 * totals. The frame values therefore stay the same until the next Advance, while RealTime and the
 * calendar time read the system's clocks, unless a test has taken control of them.
 */
#include "engine/base/Clock.h"

#include "engine/base/Statics.h"

#include <chrono>

namespace {
using Steady = std::chrono::steady_clock;

// Longest frame in seconds of game time: after a stall, bodies must not fly across the arena.
constexpr float LongestFrame = 1.0f / 3.0f;

struct State {
    float Delta = 0, UnscaledDelta = 0, Scale = 1, CaptureRate = 0;
    double Time = 0, UnscaledTime = 0;
    std::int64_t Frame = 0, FrozenUtc = -1;
    bool ByHand = false; // Advance(delta) sets the time, and RealTime follows it
    Steady::time_point Start = Steady::now(), LastFrame = Start;
} state;

void Step(float delta) {
    state.UnscaledDelta = delta;
    // The limit applies before the scale and to game time only: a stall of 2 seconds at scale 0.5
    // adds 1/6 second to Time, but 2 seconds to UnscaledTime.
    state.Delta = (delta < LongestFrame ? delta : LongestFrame) * state.Scale;
    state.UnscaledTime += state.UnscaledDelta;
    state.Time += state.Delta;
    ++state.Frame;
}

const Statics::Entry reset{&Clock::ResetStatics};
} // namespace

float Clock::Delta() { return state.Delta; }
double Clock::Time() { return state.Time; }
float Clock::UnscaledDelta() { return state.UnscaledDelta; }
double Clock::UnscaledTime() { return state.UnscaledTime; }
double Clock::RealTime() {
    if (state.ByHand) return state.UnscaledTime;
    return std::chrono::duration<double>(Steady::now() - state.Start).count();
}
std::int64_t Clock::Frame() { return state.Frame; }
float Clock::Scale() { return state.Scale; }
void Clock::SetScale(float scale) { state.Scale = scale < 0 ? 0 : scale; }
void Clock::SetCaptureRate(float framesPerSecond) { state.CaptureRate = framesPerSecond; }
float Clock::CaptureRate() { return state.CaptureRate; }

std::int64_t Clock::UtcMilliseconds() {
    // A negative value means that the calendar time is running.
    if (state.FrozenUtc >= 0) return state.FrozenUtc;
    const auto now = std::chrono::system_clock::now().time_since_epoch();
    return std::chrono::duration_cast<std::chrono::milliseconds>(now).count();
}
std::int64_t Clock::UtcSeconds() { return UtcMilliseconds() / 1000; }
void Clock::FreezeUtc(std::int64_t milliseconds) { state.FrozenUtc = milliseconds; }

void Clock::Advance() {
    const auto now = Steady::now();
    const float passed = std::chrono::duration<float>(now - state.LastFrame).count();
    // This is kept up to date at a fixed capture rate too. Otherwise the first frame after
    // capturing would last as long as the whole capture.
    state.LastFrame = now;
    Step(state.CaptureRate > 0 ? 1.0f / state.CaptureRate : passed);
}

void Clock::Advance(float delta) {
    // This stays on until ResetStatics, even if the other Advance is called later.
    state.ByHand = true;
    Step(delta);
}

// A new State also takes a new Start, so RealTime counts from zero again.
void Clock::ResetStatics() { state = State(); }
