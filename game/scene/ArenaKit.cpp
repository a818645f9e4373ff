#include "game/scene/ArenaKit.h"

#include "game/core/NorbleWorld.h"
#include "game/core/Obstacle.h"
#include "game/core/Plane.h"

#include <algorithm>
#include <cmath>

namespace {
constexpr float FenceRestitution = 0.55f;
}

ArenaKit::Outline ArenaKit::Circle(Vec2 center, float radius, int segments) {
    Outline outline;
    for (int corner = 0; corner < segments; ++corner)
        outline.push_back(center
                          + Plane::OfAngle(Tau * static_cast<float>(corner) / static_cast<float>(segments)) * radius);
    return outline;
}

ArenaKit::Outline ArenaKit::RoundedRect(Vec2 center, Vec2 half, float corner, int cornerSegments) {
    const float radius = Clamp(corner, 0.001f, std::min(half.x, half.y));
    static constexpr Vec2 Signs[] = {{1, 1}, {-1, 1}, {-1, -1}, {1, -1}};
    Outline outline;
    for (int quarter = 0; quarter < 4; ++quarter)
        for (int step = 0; step <= cornerSegments; ++step) {
            const float turns =
                static_cast<float>(quarter) + static_cast<float>(step) / static_cast<float>(cornerSegments);
            outline.push_back(center + Signs[quarter] * (half - radius) + Plane::OfAngle(turns * Pi / 2) * radius);
        }
    return outline;
}

ArenaKit::Outline ArenaKit::Subdivide(std::span<const Vec2> outline, float longestEdge) {
    Outline finer;
    for (std::size_t corner = 0; corner < outline.size(); ++corner) {
        const Vec2 from = outline[corner], edge = outline[(corner + 1) % outline.size()] - from;
        const float parts = std::max(std::ceil(glm::length(edge) / longestEdge), 1.0f);
        for (float part = 0; part < parts; ++part) finer.push_back(from + edge * (part / parts));
    }
    return finer;
}

float ArenaKit::Perimeter(std::span<const Vec2> outline) {
    float length = 0;
    for (std::size_t corner = 0; corner < outline.size(); ++corner)
        length += glm::distance(outline[corner], outline[(corner + 1) % outline.size()]);
    return length;
}

// The direction halfway between the normals of the corner's two edges.
Vec2 ArenaKit::VertexNormal(std::span<const Vec2> outline, std::size_t corner) {
    const std::size_t count = outline.size();
    const Vec2 before = Normalized(outline[corner] - outline[(corner + count - 1) % count]),
               after = Normalized(outline[(corner + 1) % count] - outline[corner]), both = before + after;
    const Vec2 outward(both.y, -both.x);
    return glm::dot(outward, outward) > 0.0001f ? Normalized(outward) : Vec2(after.y, -after.x);
}

// Goes around the outline twice at most.
ArenaKit::EdgePoint ArenaKit::PointAt(std::span<const Vec2> outline, float distance) {
    const std::size_t count = outline.size();
    for (std::size_t step = 0; step < count * 2; ++step) {
        const Vec2 from = outline[step % count], edge = outline[(step + 1) % count] - from;
        const float length = glm::length(edge);
        if (distance <= length || step + 1 == count * 2) {
            if (length <= 0.0001f) return {from};
            return {from + edge * Clamp01(distance / length), Vec2(edge.y, -edge.x) / length};
        }
        distance -= length;
    }
    return {};
}

bool ArenaKit::Inside(std::span<const Vec2> outline, Vec2 point, float margin) {
    for (std::size_t corner = 0; corner < outline.size(); ++corner) {
        const Vec2 edge = outline[(corner + 1) % outline.size()] - outline[corner];
        const float length = glm::length(edge);
        if (length < 0.0001f) continue;
        if (glm::dot(Plane::Perpendicular(edge), point - outline[corner]) / length < margin) return false;
    }
    return true;
}

void ArenaKit::AddFenceColliders(NorbleWorld& world, std::span<const Vec2> path, bool closed, float radius,
                                 std::vector<std::unique_ptr<Obstacle>>& into) {
    const std::size_t edges = closed ? path.size() : std::max<std::size_t>(path.size(), 1) - 1;
    for (std::size_t edge = 0; edge < edges; ++edge) {
        auto fence = std::make_unique<Obstacle>(path[edge], path[(edge + 1) % path.size()], radius);
        fence->Restitution = FenceRestitution;
        world.Obstacles.push_back(fence.get());
        into.push_back(std::move(fence));
    }
}
