/*
 * Defines the solid shape of the football field: straight boards as rectangles, and goal posts and
 * corner slants as obstacles. The constructor creates the obstacles once; AddColliders then
 * appends walls and obstacles to the world's lists without clearing them. Only the right end is
 * spelled out, and the left end is mirrored from it.
 */
#include "game/minigames/soccer/SoccerPitch.h"

#include "game/core/NorbleWorld.h"

namespace {
constexpr float Length = SoccerPitch::Half.x, Width = SoccerPitch::Half.y, Mouth = SoccerPitch::GoalHalf,
                Depth = SoccerPitch::GoalDepth, Thick = SoccerPitch::WallThickness;
constexpr float CornerCut = 1.3f, PostRadius = 0.16f, SlantRadius = 0.05f;

constexpr Rect SideWalls[] = {
    {-(Length + Depth) - Thick, Width, 2 * (Length + Depth + Thick), Thick},
    {-(Length + Depth) - Thick, -Width - Thick, 2 * (Length + Depth + Thick), Thick},
};
// Walls at the right end of the field. The left end is a mirror image.
constexpr Rect EndWalls[] = {
    {Length, Mouth, Thick, Width + Thick - Mouth}, // beside the goal
    {Length, -Width - Thick, Thick, Width + Thick - Mouth},
    {Length + Depth, -Mouth - Thick, Thick, 2 * (Mouth + Thick)}, // around the inside of the goal
    {Length, Mouth, Depth, Thick},
    {Length, -Mouth - Thick, Depth, Thick},
};
// A rectangle starts at its lowest x, so the mirrored one must start at the old far edge: 10 to
// 10.6 becomes -10.6 to -10.
constexpr Rect Mirrored(const Rect& wall) { return {-wall.X - wall.Width, wall.Y, wall.Width, wall.Height}; }
} // namespace

SoccerPitch::SoccerPitch() {
    for (const float end : {-1.0f, 1.0f}) {
        for (const float side : {-1.0f, 1.0f}) {
            solids.push_back(std::make_unique<Obstacle>(Vec2(end * Length, side * Mouth), PostRadius));
            solids.push_back(std::make_unique<Obstacle>(Vec2(end * (Length - CornerCut), side * Width),
                                                        Vec2(end * Length, side * (Width - CornerCut)), SlantRadius));
        }
    }
    for (const auto& solid : solids) solid->Restitution = 0.7f;
}

void SoccerPitch::AddColliders(NorbleWorld& world) const {
    for (const Rect& wall : SideWalls) world.Walls.push_back(wall);
    for (const Rect& wall : EndWalls) world.Walls.push_back(Mirrored(wall));
    for (const Rect& wall : EndWalls) world.Walls.push_back(wall);
    // The world gets plain pointers while solids keeps ownership, so the pitch must outlive their
    // use there.
    for (const auto& solid : solids) world.Obstacles.push_back(solid.get());
}
