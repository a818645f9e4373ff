#pragma once

// How things on screens move. Time runs from 0 to 1 and is clamped, except where it says otherwise.
namespace UiAnim {
float EaseOutCubic(float time);
float EaseInCubic(float time);
float EaseOutBack(float time, float overshoot = 1.9f); // past 1, then back to it
float EaseOutBounce(float time);
// A swing that fades out while the time runs down from 1 to 0. Not clamped.
float Bump(float time);
// Closer to the target, the same at any frame rate.
float Damp(float current, float target, float sharpness, float dt);
} // namespace UiAnim

// Most motion rides on one: it overshoots and settles. Its owner steps it once a frame.
struct UiSpring {
    float Value = 0, Velocity = 0;

    // Returns the new value. Long frames count as a thirtieth of a second.
    float Step(float target, float stiffness, float damping, float dt);
};
