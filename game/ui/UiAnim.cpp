/*
 * Computes easing curves, decay and springs from plain numbers; only UiSpring keeps state, which
 * its owner must hold between frames.
 */
#include "game/ui/UiAnim.h"

#include "engine/base/Math.h"

#include <cmath>

float UiAnim::EaseOutCubic(float time) {
    const float rest = 1 - Clamp01(time);
    return 1 - rest * rest * rest;
}

float UiAnim::EaseInCubic(float time) {
    const float share = Clamp01(time);
    return share * share * share;
}

// Runs from 0 to 1; the default overshoot peaks near 1.12 at time 0.56. With an overshoot of 0 it
// equals EaseOutCubic.
float UiAnim::EaseOutBack(float time, float overshoot) {
    const float rest = Clamp01(time) - 1;
    return 1 + (overshoot + 1) * rest * rest * rest + overshoot * rest * rest;
}

float UiAnim::EaseOutBounce(float time) {
    struct Hop {
        float End, Middle, Height;
    };
    // The last End lies beyond the clamped time, so the search always stops. Time 0.5 falls into
    // the second hop and gives about 0.766.
    constexpr Hop Hops[] = {{1 / 2.75f, 0, 0},
                            {2 / 2.75f, 1.5f / 2.75f, 0.75f},
                            {2.5f / 2.75f, 2.25f / 2.75f, 0.9375f},
                            {2, 2.625f / 2.75f, 0.984375f}};
    const float share = Clamp01(time);
    const Hop* hop = Hops;
    while (share >= hop->End) ++hop;
    return 7.5625f * (share - hop->Middle) * (share - hop->Middle) + hop->Height;
}

// Time 0.8 gives 0.8, time 0.4 gives -0.4, and both ends give 0.
float UiAnim::Bump(float time) { return std::sin((1 - time) * Pi * 2.5f) * time; }

// The remaining distance shrinks by exp(-sharpness * dt), so two half frames do the same as a
// whole one.
float UiAnim::Damp(float current, float target, float sharpness, float dt) {
    return current + (target - current) * Clamp01(1 - std::exp(-sharpness * dt));
}

float UiSpring::Step(float target, float stiffness, float damping, float dt) {
    constexpr float LongestFrame = 1.0f / 30;
    const float half = std::min(dt, LongestFrame) / 2;
    for (int step = 0; step < 2; ++step) {
        // The velocity is updated first and the value then moves with the new one; swapping these
        // lines would make stiff springs less stable.
        Velocity += half * ((target - Value) * stiffness - Velocity * damping);
        Value += half * Velocity;
    }
    // Both must be small, as a value that crosses the target at speed is not at rest.
    if (std::abs(Value - target) < 0.0005f && std::abs(Velocity) < 0.002f) *this = {target, 0};
    return Value;
}
