#include "game/minigames/playground/PlaygroundYard.h"

#include "engine/scene/SceneObject.h"
#include "game/core/Plane.h"
#include "game/core/Pushable.h"
#include "game/minigames/PushableLook.h"
#include "game/minigames/playground/PlaygroundMode.h"
#include "game/scene/ArenaKit.h"
#include "game/scene/Ground.h"
#include "game/scene/MeshBuilder3D.h"
#include "game/scene/RenderKit.h"

#include <algorithm>
#include <span>

namespace {
constexpr Rect Area = PlaygroundMode::Area;
constexpr float Border = PlaygroundMode::WallThickness, WallHeight = 0.55f, SlabDepth = 2;
constexpr Color Pale{0.95f, 0.92f, 1}, Lilac{0.86f, 0.83f, 0.97f}, SlabTop{0.55f, 0.47f, 0.78f},
    SlabSide{0.44f, 0.376f, 0.624f, 0.8f};
constexpr Color WallTop{0.72f, 0.62f, 0.98f}, WallSide{0.48f, 0.36f, 0.8f};
constexpr Color Post{1, 0.62f, 0.8f}, Knob{1.25f, 1.04f, 0.3f}; // posts at the yard's corners, and the knobs on top
constexpr Color CushionTop{1.2f, 0.98f, 0.28f}, CushionSide{1.2f, 0.88f, 0.24f}, PlinthColor{1.2f, 1.15f, 1.15f};
constexpr Color Shade{0.80f, 0.77f, 0.87f}; // darkens pale surfaces, which would turn white in the sun
constexpr Color Chalk{0.76f, 0.6f, 1}, Star{1.1f, 0.76f, 0.92f}; // colours of the shapes painted on the floor
const PropertyId TintId("_Tint");
const Quat Straight{1, 0, 0, 0};

// Paints a band along part of a circle onto the floor, between two angles in radians.
void AddArc(MeshBuilder3D& floor, Vec2 center, float radius, float from, float to) {
    constexpr std::uint32_t Segments = 40;
    constexpr float HalfWidth = 0.1f, Lift = 0.006f;
    const std::uint32_t first = floor.VertexCount();
    for (std::uint32_t segment = 0; segment <= Segments; ++segment) {
        const Vec2 way = Plane::OfAngle(from + (to - from) * static_cast<float>(segment) / Segments);
        for (const float aside : {-HalfWidth, HalfWidth})
            floor.AddVertex(Ground::ToWorld(center + way * (radius + aside), Lift), Up, Chalk);
    }
    for (std::uint32_t here = first; here < first + 2 * Segments; here += 2)
        floor.AddQuad(here, here + 2, here + 3, here + 1);
}

void AddStar(MeshBuilder3D& floor, Vec2 center, float radius) {
    constexpr float Lift = 0.007f;
    const std::uint32_t middle = floor.AddVertex(Ground::ToWorld(center, Lift), Up, Star);
    for (int point = 0; point < 10; ++point) {
        const Vec2 way = Plane::OfAngle(Pi * (0.5f + 0.2f * static_cast<float>(point)));
        floor.AddVertex(Ground::ToWorld(center + way * radius * (point % 2 == 0 ? 1 : 0.52f), Lift), Up, Star);
    }
    for (std::uint32_t point = 0; point < 10; ++point)
        floor.AddTriangle(middle, middle + 1 + (point + 1) % 10, middle + 1 + point);
}

// Adds a block of cushions in two alternating colours, on a pale plinth.
void AddBlock(MeshBuilder3D& walls, const Rect& block) {
    constexpr float Width = 0.48f, Plinth = 0.1f; // width of a cushion, and how far the plinth sticks out on all sides
    const bool isWide = block.Width >= block.Height;
    const float length = std::max(block.Width, block.Height);
    // Number of cushions; odd, so that both ends have the same colour.
    const int count = RoundToInt(length / Width / 2 - 0.5f) * 2 + 1;
    const float step = length / static_cast<float>(count);
    for (int cushion = 0; cushion < count; ++cushion) {
        const float along = step * (static_cast<float>(cushion) + 0.5f) - length / 2;
        const Vec2 place = block.Center() + (isWide ? Vec2(along, 0) : Vec2(0, along)),
                   size = isWide ? Vec2(step, block.Height) : Vec2(block.Width, step);
        const bool isYellow = cushion % 2 == 0;
        walls.AddSoftBox(Ground::ToWorld(place, WallHeight / 2 - 0.1f), {size.x, WallHeight + 0.2f, size.y}, Straight,
                         0.13f, isYellow ? CushionTop : WallTop, isYellow ? CushionSide : WallSide);
    }
    walls.AddSoftBox(Ground::ToWorld(block.Center()), {block.Width + 2 * Plinth, 2 * Plinth, block.Height + 2 * Plinth},
                     Straight, 0.05f, PlinthColor, PlinthColor);
}
} // namespace

PlaygroundYard::PlaygroundYard() {
    BuildFloor();
    BuildWalls();
}

void PlaygroundYard::AddBall(const Pushable& prop, Color a, Color b) {
    prop.Object().Add<PushableLook>(prop, Keep(PushableLook::BuildBall(prop.Radius, a, b)),
                                    RenderKit::LitVertexMaterial());
}

void PlaygroundYard::BuildFloor() {
    MeshBuilder3D floor;
    for (int column = 0; column < RoundToInt(Area.Width); ++column)
        for (int row = 0; row < RoundToInt(Area.Height); ++row) {
            const Color top = (column + row) % 2 == 0 ? Pale : Lilac;
            const Vec2 place = Area.Min() + Vec2(column, row) + 0.5f;
            floor.AddSoftBox(Ground::ToWorld(place, -0.05f), {0.96f, 0.1f, 0.96f}, Straight, 0.03f, top,
                             {top.R * 0.85f, top.G * 0.85f, top.B * 0.85f, 0.85f});
        }
    AddArc(floor, Area.Center(), 2.5f, 0, Tau);
    AddStar(floor, Area.Center(), 0.9f); // small enough to lie free beside the block
    AddArc(floor, {Area.X, 0}, 3.2f, -Pi / 2, Pi / 2);
    AddArc(floor, {Area.XMax(), 0}, 3.2f, Pi / 2, 1.5f * Pi);
    floor.AddBox(Ground::ToWorld(Area.Center(), -SlabDepth / 2 - 0.1f),
                 {Area.Width + 2 * Border, SlabDepth, Area.Height + 2 * Border}, Straight, SlabTop, SlabSide);
    ShowProps("Floor", floor).Overrides.Set(TintId, Shade);
}

void PlaygroundYard::BuildWalls() {
    MeshBuilder3D walls;
    constexpr std::size_t BorderCount = 4;
    const std::span all(PlaygroundMode::Walls);
    for (const Rect& wall : all.first(BorderCount))
        walls.AddSoftBox(Ground::ToWorld(wall.Center(), WallHeight / 2 - 0.1f),
                         {wall.Width, WallHeight + 0.2f, wall.Height}, Straight, 0.2f, WallTop, WallSide);
    for (const Rect& block : all.subspan(BorderCount)) AddBlock(walls, block);
    for (const float x : {Area.X - Border / 2, Area.XMax() + Border / 2})
        for (const float y : {Area.Y - Border / 2, Area.YMax() + Border / 2}) {
            const Vec3 foot = Ground::ToWorld({x, y}, -0.3f);
            walls.AddDrum(foot, 0.49f, 1.15f, 0.12f, 18, Post, Post);
            walls.AddSphere(foot + Up * 1.45f, Vec3(0.42f), Straight, 10, 16, Knob);
        }
    ShowProps("Walls", walls).Overrides.Set(TintId, Shade);
}
