#pragma once

#include "engine/base/Math.h"

#include <cmath>

// Vector functions for the ground plane.
namespace Plane {
inline float LengthSquared(Vec2 vector) { return glm::dot(vector, vector); }
inline float Distance(Vec2 a, Vec2 b) { return glm::length(b - a); }
// Rotates by 90 degrees, counterclockwise when seen from above.
inline Vec2 Perpendicular(Vec2 vector) { return {-vector.y, vector.x}; }
inline Vec2 AtMostUnit(Vec2 vector) { return LengthSquared(vector) > 1 ? glm::normalize(vector) : vector; }
inline Vec2 OfAngle(float radians) { return {std::cos(radians), std::sin(radians)}; }

// Turns a unit vector by a fraction of the way to another one. If they point in opposite directions, it turns left.
inline Vec2 TurnToward(Vec2 direction, Vec2 target, float share) {
    Vec2 turned = direction + (target - direction) * Clamp01(share);
    if (glm::dot(direction, target) < -0.999f) turned += Perpendicular(direction) * Clamp01(share);
    return LengthSquared(turned) > 0.0001f ? glm::normalize(turned) : direction;
}

// Moves a value toward a target by at most one step. A negative step goes all the way.
inline Vec2 MoveToward(Vec2 value, Vec2 target, float step) {
    const Vec2 way = target - value;
    const float distance = glm::length(way);
    if (step < 0 || distance <= step) return target;
    return value + way / distance * step;
}
} // namespace Plane
