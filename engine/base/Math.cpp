/*
 * The less obvious parts of the math helpers: what they return for zero vectors, NaN and values
 * out of range.
 */
#include "engine/base/Math.h"

#include <cmath>

float MoveToward(float value, float target, float step) {
    // Returns the target itself, so repeated steps arrive exactly: from 0.9 toward 1 with step
    // 0.25 gives 1, not 1.15.
    if (std::abs(target - value) <= step) return target;
    return value + std::copysign(step, target - value);
}

int RoundToInt(float value) { return RoundToInt(static_cast<double>(value)); }

int RoundToInt(double value) {
    const double rounded = std::nearbyint(value); // the default rounding mode takes halves to even
    // The negated comparison also catches NaN, which becomes 0. The limits are checked before the
    // cast, which is undefined for values an int can't hold.
    if (!(rounded > -2147483648.0)) return std::isnan(rounded) ? 0 : -2147483647 - 1;
    if (rounded >= 2147483647.0) return 2147483647;
    return static_cast<int>(rounded);
}

Vec2 Normalized(Vec2 vector) {
    const float length = glm::length(vector);
    return length > 1e-5f ? vector / length : Vec2(0.0f);
}

Vec3 Normalized(Vec3 vector) {
    const float length = glm::length(vector);
    return length > 1e-5f ? vector / length : Vec3(0.0f);
}

Quat Euler(float x, float y, float z) {
    return glm::angleAxis(Radians(y), Up) * glm::angleAxis(Radians(x), Right) * glm::angleAxis(Radians(z), Forward);
}

Quat LookRotation(Vec3 direction, Vec3 up) {
    const Vec3 forward = Normalized(direction);
    if (forward == Vec3(0.0f)) return Quat(1.0f, 0.0f, 0.0f, 0.0f);
    Vec3 right = Normalized(glm::cross(up, forward));
    // If up is zero or parallel to the direction, the cross product vanishes, and another axis
    // steps in: Up, or Forward when the direction is nearly vertical.
    if (right == Vec3(0.0f)) right = Normalized(glm::cross(std::abs(forward.y) < 0.9f ? Up : Forward, forward));
    return glm::quat_cast(glm::mat3(right, glm::cross(forward, right), forward));
}
