/*
 * Builds a mesh of corners and triangles that refer to them by index, so corners have to be added
 * before their triangles.
 */
#include "tools/models/Model.h"

#include <utility>

std::uint32_t Model::Add(Vec3 position, Vec3 normal, Vec3 paint) {
    Corners.push_back({position, Normalized(normal), paint});
    return static_cast<std::uint32_t>(Corners.size()) - 1;
}

void Model::Facing(std::uint32_t a, std::uint32_t b, std::uint32_t c) {
    const Vec3 face = glm::cross(Corners[b].Position - Corners[a].Position, Corners[c].Position - Corners[a].Position);
    // Opposite directions mean that the winding is the wrong way round.
    if (glm::dot(face, Corners[a].Normal + Corners[b].Normal + Corners[c].Normal) < 0) std::swap(b, c);
    Triangle(a, b, c);
}

// The two windings cancel each other out in Smooth.
void Model::BothSides(std::uint32_t a, std::uint32_t b, std::uint32_t c) {
    Triangle(a, b, c);
    Triangle(a, c, b);
}

void Model::Smooth() {
    for (Corner& corner : Corners) corner.Normal = Vec3(0.0f);
    for (std::size_t first = 0; first < Triangles.size(); first += 3) {
        Corner &a = Corners[Triangles[first]], &b = Corners[Triangles[first + 1]], &c = Corners[Triangles[first + 2]];
        const Vec3 face = glm::cross(b.Position - a.Position, c.Position - a.Position);
        // The cross product grows with the triangle's area, so large triangles count for more.
        for (Corner* corner : {&a, &b, &c}) corner->Normal += face;
    }
    for (Corner& corner : Corners) corner.Normal = Normalized(corner.Normal);
}
