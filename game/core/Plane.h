#pragma once

#include "engine/base/Math.h"

#include <cmath>

// Small arithmetic on the ground plane.
namespace Plane {
inline float LengthSquared(Vec2 vector) { return glm::dot(vector, vector); }
inline float Distance(Vec2 a, Vec2 b) { return glm::length(b - a); }
// A quarter turn, counter-clockwise seen from above.
inline Vec2 Perpendicular(Vec2 vector) { return {-vector.y, vector.x}; }
inline Vec2 AtMostUnit(Vec2 vector) { return LengthSquared(vector) > 1 ? glm::normalize(vector) : vector; }
inline Vec2 OfAngle(float radians) { return {std::cos(radians), std::sin(radians)}; }

// A unit direction some of the way toward another one. Right opposite there is no nearer side: it turns left.
inline Vec2 TurnToward(Vec2 direction, Vec2 target, float share) {
    Vec2 turned = direction + (target - direction) * Clamp01(share);
    if (glm::dot(direction, target) < -0.999f) turned += Perpendicular(direction) * Clamp01(share);
    return LengthSquared(turned) > 0.0001f ? glm::normalize(turned) : direction;
}

// By at most one step, never past the target. A negative step arrives at once.
inline Vec2 MoveToward(Vec2 value, Vec2 target, float step) {
    const Vec2 way = target - value;
    const float distance = glm::length(way);
    if (step < 0 || distance <= step) return target;
    return value + way / distance * step;
}
} // namespace Plane
