#include "game/core/Obstacle.h"

#include <algorithm>

Obstacle::Obstacle(Vec2 center, float radius)
    : Shape(ObstacleShape::Circle), A(center), B(center), Radius(radius), Pivot(center) {}

Obstacle::Obstacle(Vec2 a, Vec2 b, float radius)
    : Shape(ObstacleShape::Segment), A(a), B(b), Radius(radius), Pivot((a + b) * 0.5f) {}

Vec2 Obstacle::VelocityAt(Vec2 point) const {
    const Vec2 arm = point - Pivot;
    return Velocity + Vec2(-arm.y, arm.x) * AngularVelocity;
}

Vec2 Obstacle::ClosestPoint(Vec2 point) const {
    if (Shape == ObstacleShape::Circle) return A;
    const Vec2 along = B - A;
    const float squared = glm::dot(along, along);
    if (squared < 0.000001f) return A;
    return A + along * Clamp01(glm::dot(point - A, along) / squared);
}

float Obstacle::Distance(Vec2 point) const { return glm::length(point - ClosestPoint(point)) - Radius; }

bool Obstacle::Resolve(Vec2& position, Vec2& velocity, float radius, Vec2& normal, float& impact) {
    normal = Vec2(0.0f);
    impact = 0;
    if (!Enabled) return false;

    const Vec2 core = ClosestPoint(position);
    const Vec2 offset = position - core;
    const float reach = Radius + radius;
    const float squared = glm::dot(offset, offset);
    if (squared >= reach * reach) return false;

    const float distance = std::sqrt(squared);
    const Vec2 along = B - A;
    if (distance > 0.0001f)
        normal = offset / distance;
    else if (Shape == ObstacleShape::Segment && glm::dot(along, along) > 0.0001f)
        normal = glm::normalize(Vec2(-along.y, along.x));
    else
        normal = {0, 1};
    position += normal * (reach - distance);

    const Vec2 surface = VelocityAt(core);
    const float closing = glm::dot(velocity - surface, normal);
    if (closing < 0) {
        impact = -closing;
        velocity -= normal * (closing * (1 + Restitution));
    }
    // A moving obstacle pushes the body along.
    const float carried = glm::dot(surface, normal);
    const float outward = glm::dot(velocity, normal);
    if (carried > 0 && outward < carried) velocity += normal * (carried - outward);

    if (closing < -0.5f && Kick > 0) {
        const float speed = glm::dot(velocity, normal);
        if (speed < Kick) velocity += normal * (Kick - std::max(speed, 0.0f));
        impact = std::max(impact, Kick * 0.5f);
        LastHitAge = 0;
    }
    impact = std::max(impact, carried);
    return true;
}
