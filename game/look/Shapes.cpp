/*
 * Measures points against an arc, whose end points are computed once in the constructor, and
 * against a closed polygon in one walk along its edges.
 */
#include "game/look/Shapes.h"

#include <limits>

Shapes::Arc::Arc(Vec2 center, float radius, float fromDegrees, float toDegrees, float halfWidth)
    : middle(center), reach(radius), start(fromDegrees), sweep(toDegrees - fromDegrees), half(halfWidth) {
    for (const int end : {0, 1}) {
        const float angle = Radians(end == 0 ? fromDegrees : toDegrees);
        ends[end] = center + radius * Vec2(std::cos(angle), std::sin(angle));
    }
}

float Shapes::Arc::operator()(Vec2 point) const {
    const Vec2 off = point - middle;
    const float angle = Degrees(std::atan2(off.y, off.x)) - start;
    // Wraps the angle to 0 to 360 first. For an arc from 300 to 420 degrees, a point at 10 degrees
    // gives -290, which wraps to 70 and is within the sweep of 120.
    if (angle - std::floor(angle / 360.0f) * 360.0f <= sweep) return std::abs(Length(off) - reach) - half;
    return std::min(Length(point - ends[0]), Length(point - ends[1])) - half;
}

float Shapes::Polygon::operator()(Vec2 point) const {
    float nearest = std::numeric_limits<float>::max();
    bool inside = false;
    Vec2 from = Points.back();
    for (const Vec2 to : Points) {
        const Vec2 way = to - from, off = point - from;
        const float share = Clamp01(glm::dot(off, way) / std::max(glm::dot(way, way), 0.0001f));
        const Vec2 rest = off - way * share;
        nearest = std::min(nearest, glm::dot(rest, rest));
        // Level edges fail the first test, so way.y is not 0 in the division.
        if ((to.y > point.y) != (from.y > point.y) && off.x < off.y * way.x / way.y) inside = !inside;
        from = to;
    }
    return inside ? -std::sqrt(nearest) : std::sqrt(nearest);
}
