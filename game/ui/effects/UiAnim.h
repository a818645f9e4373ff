#pragma once

#include "engine/base/Math.h"

#include <algorithm>
#include <cmath>

// Easing curves for things that appear and settle; t runs from 0 to 1.
namespace UiAnim {
inline float EaseOutCubic(float t) {
    const float left = 1 - Clamp01(t);
    return 1 - left * left * left;
}
inline float EaseInCubic(float t) {
    const float share = Clamp01(t);
    return share * share * share;
}
// An easing curve that overshoots 1, then returns to it.
inline float EaseOutBack(float t, float overshoot = 1.9f) {
    const float u = Clamp01(t) - 1;
    return 1 + (overshoot + 1) * u * u * u + overshoot * u * u;
}
inline float EaseOutBounce(float t) {
    constexpr float Steepness = 7.5625f, Span = 2.75f;
    const float share = Clamp01(t);
    if (share < 1 / Span) return Steepness * share * share;
    const float middle = share < 2 / Span ? 1.5f : share < 2.5f / Span ? 2.25f : 2.625f; // centre of the current bounce
    const float floor = share < 2 / Span ? 0.75f : share < 2.5f / Span ? 0.9375f : 0.984375f;
    const float off = share - middle / Span;
    return Steepness * off * off + floor;
}
// A wobble of one and a quarter swings that fades out while t runs from 1 down to 0.
inline float Bump(float t) { return std::sin((1 - t) * Pi * 2.5f) * t; }

// Fraction of the remaining way to cover in dt seconds. The resulting motion does not depend on the frame rate.
inline float Share(float sharpness, float dt) { return Clamp01(1 - std::exp(-sharpness * dt)); }
inline float Damp(float current, float target, float sharpness, float dt) {
    return current + (target - current) * Share(sharpness, dt);
}
} // namespace UiAnim

// A value on a damped spring. Its owner calls Step once a frame.
struct UiSpring {
    UiSpring() = default;
    explicit UiSpring(float value) : Value(value) {}

    float Value = 0, Velocity = 0;

    float Step(float target, float stiffness, float damping, float dt) {
        const float half = std::min(dt, 1 / 30.0f) / 2; // longer frames would make the spring explode
        for (int step = 0; step < 2; ++step) {
            Velocity += half * ((target - Value) * stiffness - Velocity * damping);
            Value += half * Velocity;
        }
        if (std::abs(Value - target) < 0.0005f && std::abs(Velocity) < 0.002f) {
            Value = target;
            Velocity = 0;
        }
        return Value;
    }
};
