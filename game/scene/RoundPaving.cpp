#include "game/scene/RoundPaving.h"

#include "game/core/Plane.h"
#include "game/scene/Ground.h"
#include "game/scene/MeshBuilder3D.h"
#include "game/scene/MinigameTextures.h"

#include <algorithm>

void AddRoundPaving(MeshBuilder3D& floor, Vec2 center, std::span<const SlabRow> rows) {
    constexpr float Lift = 0.004f, Seam = 0.13f; // height above the floor, and the texture's x where a ring begins
    constexpr Vec2 Courses[] = {{0, 0.2625f}, {0.2625f, 0.4875f}, {0.4875f, 0.7625f}, {0.7625f, 1}};
    constexpr float Smooth = 0.13f; // the texture's y in the middle of a slab, away from the joints
    // All rows have the same number of segments, so that their edges meet without gaps.
    float outermost = 3;
    for (const SlabRow& row : rows) outermost = std::max(outermost, row.Outer);
    const auto segments = static_cast<std::uint32_t>(16 * outermost);
    for (const SlabRow& row : rows) {
        const Vec2 painted = row.Row < 0 ? Vec2(Smooth) : Courses[row.Row];
        const int repeats = row.Row < 0 ? 0 : RoundToInt(Pi * (row.Inner + row.Outer) / MinigameTextures::PaverTile);
        const std::uint32_t first = floor.VertexCount();
        for (std::uint32_t segment = 0; segment <= segments; ++segment) {
            const float turn = static_cast<float>(segment) / static_cast<float>(segments);
            const Vec2 way = Plane::OfAngle(Tau * turn);
            const float along = turn * static_cast<float>(repeats) + Seam;
            floor.AddVertex(Ground::ToWorld(center + way * row.Inner, Lift), Up, row.Tone, {along, painted.x, 0});
            floor.AddVertex(Ground::ToWorld(center + way * row.Outer, Lift), Up, row.Tone, {along, painted.y, 0});
        }
        for (std::uint32_t segment = 0; segment < segments; ++segment) {
            const std::uint32_t here = first + segment * 2;
            floor.AddQuad(here, here + 2, here + 3, here + 1);
        }
    }
}
