#include "game/scene/ArenaKit.h"

#include "game/core/NorbleWorld.h"
#include "game/core/Plane.h"

#include <algorithm>

namespace {
constexpr float FenceRestitution = 0.55f;
}

std::vector<Vec2> ArenaKit::Circle(Vec2 center, float radius, int segments) {
    std::vector<Vec2> outline;
    for (int segment = 0; segment < segments; ++segment)
        outline.push_back(center
                          + Plane::OfAngle(Tau * static_cast<float>(segment) / static_cast<float>(segments)) * radius);
    return outline;
}

std::vector<Vec2> ArenaKit::RoundedRect(Vec2 center, Vec2 half, float corner, int cornerSegments) {
    const float radius = std::max(0.001f, std::min({corner, half.x, half.y}));
    const Vec2 inner = half - Vec2(radius);
    const Vec2 corners[] = {inner, {-inner.x, inner.y}, -inner, {inner.x, -inner.y}};
    std::vector<Vec2> outline;
    for (int quarter = 0; quarter < 4; ++quarter) {
        for (int step = 0; step <= cornerSegments; ++step) {
            const float quarters =
                static_cast<float>(quarter) + static_cast<float>(step) / static_cast<float>(cornerSegments);
            outline.push_back(center + corners[quarter] + Plane::OfAngle(quarters * Pi / 2) * radius);
        }
    }
    return outline;
}

bool ArenaKit::Inside(std::span<const Vec2> outline, Vec2 point, float margin) {
    for (std::size_t index = 0; index < outline.size(); ++index) {
        const Vec2 from = outline[index], edge = outline[(index + 1) % outline.size()] - from;
        const float length = glm::length(edge);
        if (length < 0.0001f) continue;
        const float outward = glm::dot(point - from, -Plane::Perpendicular(edge)) / length;
        if (outward > -margin) return false;
    }
    return true;
}

void ArenaKit::AddFenceColliders(NorbleWorld& world, std::span<const Vec2> path, bool closed, float radius,
                                 std::deque<Obstacle>& into) {
    const std::size_t walls = path.size() - (closed || path.empty() ? 0 : 1);
    for (std::size_t wall = 0; wall < walls; ++wall) {
        Obstacle& made = into.emplace_back(path[wall], path[(wall + 1) % path.size()], radius);
        made.Restitution = FenceRestitution;
        world.Obstacles.push_back(&made);
    }
}
