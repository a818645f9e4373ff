/*
 * Draws the pitch from the same measures as its walls, with the plane's y as the scene's z. The
 * constructor builds everything once: the island, boards and goal frames as fixed meshes, a look
 * for the ball, and a separate net for each goal. After that, LateUpdate only animates the nets,
 * from the positions of the ball and the creatures. Both are held by reference, so they must
 * outlive the updates of this look.
 */
#include "game/minigames/soccer/SoccerPitchLook.h"

#include "engine/base/Clock.h"
#include "engine/scene/SceneObject.h"
#include "game/core/NorbleBody.h"
#include "game/core/NorbleWorld.h"
#include "game/core/Pushable.h"
#include "game/minigames/PushableLook.h"
#include "game/minigames/soccer/SoccerPitch.h"
#include "game/scene/ArenaKit.h"
#include "game/scene/Ground.h"
#include "game/scene/MeshBuilder3D.h"
#include "game/scene/MinigameTextures.h"
#include "game/scene/RenderKit.h"

#include <algorithm>
#include <cmath>

namespace {
constexpr Vec2 Half = SoccerPitch::Half;
constexpr float Mouth = SoccerPitch::GoalHalf;
// Twine's alpha isn't an opacity but the surface kind, which MoveNet has to divide out again when
// it fades a net.
constexpr Color Frame{0.97f, 0.97f, 1}, Twine{0.95f, 0.95f, 0.97f, ArenaKit::Felt}, Pole{0.98f, 0.98f, 1};
constexpr float GoalHeight = 1.75f, BackHeight = 1.25f, PostWidth = 0.13f, BarWidth = 0.078f, Strand = 0.028f;
constexpr float ClearNet = 0.12f;                      // alpha of a net that was made transparent
constexpr float ClearingTime = 0.2f, SwingTime = 1.5f; // seconds

const PropertyId TintId("_Tint");
const Quat Straight{1, 0, 0, 0};

Color TeamAt(float x) { return x < 0 ? SoccerPitch::Blue : SoccerPitch::Red; }

void AddBoard(MeshBuilder3D& boards, Vec3 center, Vec3 size, Color color) {
    const Color light = Lerp(color, Color::White, 0.55f);
    boards.AddSoftBox(center, size, Straight, 0.07f, light, color);
    const Vec3 top = center + Up * size.y * 0.5f;
    // The rounded top runs along the longer horizontal side, so the same function serves the side
    // boards and the end boards. It stops 0.05 short of each end.
    const Vec3 along = size.x > size.z ? Right * (size.x * 0.5f - 0.05f) : Forward * (size.z * 0.5f - 0.05f);
    boards.AddTube(top - along, top + along, 0.52f * std::min(size.x, size.z), 0.52f * std::min(size.x, size.z), 8,
                   light, true);
}

void AddBoards(MeshBuilder3D& boards) {
    constexpr int Count = 10;
    constexpr float Length = 2 * Half.x / Count;
    for (const float side : {-1.0f, 1.0f}) {
        for (int board = 0; board < Count; ++board) {
            // Centres of ten boards, each 2 long: -9, -7 and so on up to 9. None is centred on x =
            // 0, so the team colours change exactly at the halfway line.
            const float x = Length * (static_cast<float>(board) + 0.5f) - Half.x;
            const Color team = TeamAt(x);
            AddBoard(boards, {x, 0.275f, side * (Half.y + 0.21f)}, {Length - 0.04f, 0.55f, 0.42f},
                     board % 2 == 0 ? team : Lerp(Color::White, team, 0.12f));
        }
        for (const float end : {-1.0f, 1.0f}) {
            // The end boards fill the space between goal and corner: 6 - 2.2 = 3.8 long, centred
            // at 2.2 + 1.9 = 4.1.
            const float length = Half.y - Mouth;
            AddBoard(boards, {end * (Half.x + 0.21f), 0.275f, side * (Mouth + length / 2)}, {0.42f, 0.55f, length},
                     TeamAt(end));
        }
    }
}

void AddGoal(MeshBuilder3D& boards, float end) {
    const float line = end * Half.x, back = end * (Half.x + SoccerPitch::GoalDepth);
    const auto bar = [&](Vec3 from, Vec3 to, float width, int sides) {
        boards.AddTube(from, to, width, width, sides, Frame, false);
    };
    for (const float z : {-Mouth, Mouth}) {
        bar({line, 0, z}, {line, GoalHeight, z}, PostWidth, 10);
        // Rounds off the corner where the post meets the crossbar, as both tubes end there.
        boards.AddSphere({line, GoalHeight, z}, Vec3(PostWidth), Straight, 4, 10, Frame);
        bar({back, 0, z}, {back, BackHeight, z}, BarWidth, 8);
        bar({line, GoalHeight, z}, {back, BackHeight, z}, BarWidth, 8);
        bar({back, 0, z}, {line, 0, z}, BarWidth, 8);
        boards.AddCylinder({line, -0.02f, z}, 0.286f, 0.12f, 12, TeamAt(end), TeamAt(end));
    }
    bar({line, GoalHeight, -Mouth}, {line, GoalHeight, Mouth}, PostWidth, 10);
    bar({back, BackHeight, -Mouth}, {back, BackHeight, Mouth}, BarWidth, 8);
    bar({back, 0.02f, -Mouth}, {back, 0.02f, Mouth}, BarWidth, 8);
}

// Adds the strands of a goal's net. The goal line is at x = 0.
void AddStrands(MeshBuilder3D& net, float end) {
    // The net is built relative to the goal line, and BuildNet moves its object there. So when
    // MoveNet scales the object, the net stretches from the goal line backward and stays attached
    // to the posts.
    constexpr float line = 0;
    const float back = end * SoccerPitch::GoalDepth;
    const auto strand = [&](Vec3 from, Vec3 to) { net.AddTube(from, to, Strand, Strand, 4, Twine, false); };
    for (int number = 1; number < 10; ++number) {
        // Nine strands from z = -1.76 to 1.76, 0.44 apart. Numbers 0 and 10 are left out because
        // the bars of the frame are there.
        const float z = Mouth * (static_cast<float>(number) / 5 - 1);
        strand({back, 0, z}, {back, BackHeight, z});
        strand({line, GoalHeight, z}, {back, BackHeight, z});
    }
    for (int number = 1; number < 5; ++number) {
        const float height = BackHeight * static_cast<float>(number) / 5;
        strand({back, height, -Mouth}, {back, height, Mouth});
    }
    for (int number = 1; number < 4; ++number) {
        const float share = static_cast<float>(number) / 4, x = line + (back - line) * share;
        // The roof slopes down in a straight line from crossbar to back bar: halfway, at share
        // 0.5, it is at 1.5.
        const float roof = GoalHeight + (BackHeight - GoalHeight) * share;
        strand({x, roof, -Mouth}, {x, roof, Mouth});
        for (const float z : {-Mouth, Mouth}) {
            strand({x, 0, z}, {x, roof, z});
            // The same share places the level strands of the side nets, at a quarter, half and
            // three quarters of the back height.
            strand({line, BackHeight * share, z}, {back, BackHeight * share, z});
        }
    }
}

void AddFlags(MeshBuilder3D& boards) {
    for (const float end : {-1.0f, 1.0f})
        for (const float side : {-1.0f, 1.0f}) {
            const Vec3 foot(end * (Half.x + 0.75f), 0, side * (Half.y + 0.75f)), top = foot + Up * 1.5f;
            boards.AddTube(foot, top, 0.05f, 0.05f, 6, Pole, true);
            const std::uint32_t first = boards.VertexCount();
            for (const Vec3 corner : {Vec3(0.0f), Vec3(-0.55f * end, -0.2f, 0), Vec3(0, -0.42f, 0)})
                boards.AddVertex(top + corner, Up, TeamAt(end).WithAlpha(ArenaKit::Felt));
            // Both windings of the same three vertices, so that the flag is visible from either
            // side.
            boards.AddTriangle(first, first + 1, first + 2);
            boards.AddTriangle(first, first + 2, first + 1);
        }
}

// A white football with twelve dark patches.
std::unique_ptr<Mesh> BuildBall(float radius) {
    constexpr std::uint32_t Rings = 30, Columns = 48;
    // Patch and Seam are cosines of the angle from a patch's centre.
    constexpr float Golden = 1.618034f, Patch = 0.94551855f, Seam = 0.9304176f;
    std::vector<Vec3> patches;
    // Two signs of a, two of b and three arrangements give the twelve corners of an icosahedron,
    // which are spread evenly over the ball.
    for (const float a : {-1.0f, 1.0f})
        for (const float b : {-Golden, Golden})
            for (const Vec3 way : {Vec3(a, b, 0), Vec3(0, a, b), Vec3(b, 0, a)}) patches.push_back(Normalized(way));
    MeshBuilder3D ball;
    // Both loops include their last value. The last column repeats the positions of the first to
    // close the surface, so each ring has 49 vertices, and the index below must step by Columns +
    // 1.
    for (std::uint32_t ring = 0; ring <= Rings; ++ring)
        for (std::uint32_t column = 0; column <= Columns; ++column) {
            const float down = Pi * static_cast<float>(ring) / Rings,
                        around = Tau * static_cast<float>(column) / Columns;
            const Vec3 way(std::sin(down) * std::cos(around), std::cos(down), std::sin(down) * std::sin(around));
            float nearest = -1;
            // The largest dot product belongs to the patch with the smallest angle. Both vectors
            // must have length 1 for it to be a cosine that can be compared with Patch and Seam.
            for (const Vec3 patch : patches) nearest = std::max(nearest, glm::dot(way, patch));
            ball.AddVertex(way * radius, way,
                           nearest > Patch  ? Color(0.1f, 0.11f, 0.16f)
                           : nearest > Seam ? Color(0.78f, 0.79f, 0.84f)
                                            : Color(0.97f, 0.97f, 0.98f));
        }
    for (std::uint32_t ring = 0; ring < Rings; ++ring)
        for (std::uint32_t column = 0; column < Columns; ++column) {
            const std::uint32_t here = ring * (Columns + 1) + column, below = here + Columns + 1;
            ball.AddQuad(here, here + 1, below + 1, below);
        }
    return ball.ToMesh("SoccerBall", true);
}
} // namespace

SoccerPitchLook::SoccerPitchLook(const Pushable& shownBall, const NorbleWorld& players)
    : ball(shownBall), world(players), nets{BuildNet(-1), BuildNet(1)} {
    BuildIsland();
    BuildBoards();
    ball.Object().Add<PushableLook>(ball, Keep(BuildBall(ball.Radius)), RenderKit::CosmeticMaterial());
}

void SoccerPitchLook::BuildIsland() {
    const auto pitch = MinigameTextures::Pitch(Half, SoccerPitch::IslandHalf - Half, Mouth);
    Material& top = Keep(ArenaKit::TurfMaterial(pitch.Albedo, pitch.Normal, pitch.Area.Size()));
    Material& wall = Keep(ArenaKit::WallMaterial());
    // The rocks follow the plain shore, while slab, rim stones and foliage share the outline with
    // the finer steps. Slab and decoration must use the same outline to fit together.
    const ArenaKit::Outline shore = ArenaKit::RoundedRect(Vec2(0.0f), SoccerPitch::IslandHalf,
                                                          SoccerPitch::IslandCorner, 8),
                            outline = ArenaKit::Subdivide(shore, 0.7f);
    Mesh& slab = Keep(ArenaKit::Slab("PitchIsland", outline, 0.08f, ArenaKit::WallBottom, pitch.Area.Min(),
                                     1.0f / pitch.Area.Size(), 81));
    ArenaKit::CreateSlab("Island", Object(), slab, top, wall);

    MeshBuilder3D props, foam;
    ArenaKit::RimStones(props, outline, 1, 82);
    ArenaKit::EdgeFoliage(props, outline, 1.5f, 0.7f, 0.2f, 83);
    ArenaKit::ShoreRocks(props, shore, 12, 1.1f, 84, &foam);
    ShowNature("Props", props);
    ShowFoam(foam);
}

void SoccerPitchLook::BuildBoards() {
    MeshBuilder3D boards;
    AddBoards(boards);
    AddGoal(boards, 1);
    AddGoal(boards, -1);
    AddFlags(boards);
    ShowProps("Boards", boards).Overrides.Set(TintId, ArenaKit::Shaded);
}

SoccerPitchLook::Net SoccerPitchLook::BuildNet(float end) {
    MeshBuilder3D net;
    AddStrands(net, end);
    MeshRenderer& strands = ShowProps("Net", net);
    strands.Object().SetPosition({end * Half.x, 0, 0});
    strands.Overrides.Set(TintId, ArenaKit::Shaded);
    strands.SortingOrder = SortOrder::Effects - 20; // while transparent, the net is drawn over all creatures
    // Each net has a material of its own, since MoveNet changes its alpha and the two goals fade
    // independently.
    return {end, strands, Ref<Material>(Keep(RenderKit::CreateUnlit(Color::White)))};
}

// Multiplying x by end turns the left goal into the right one, so one comparison serves both. The
// area begins at 9.7, slightly before the goal line, so the net starts to clear as a creature
// enters. Bodies that don't collide are ignored.
bool SoccerPitchLook::IsInGoal(float end) const {
    return std::ranges::any_of(world.Norbles, [end](const NorbleBody* body) {
        return body->Collides() && end * body->Position.x > Half.x - 0.3f && std::abs(body->Position.y) < Mouth;
    });
}

void SoccerPitchLook::MoveNet(Net& net, float dt) const {
    const bool isBallIn = net.End * ball.Position.x > Half.x + 0.5f;
    if (isBallIn || net.Swing > 0) {
        // The time runs on while the ball is in the goal, and a swing under way is finished after
        // the ball has left. Only then does it return to 0, which sets the scale back to exactly 1
        // and lets the next goal start a new swing.
        net.Swing = isBallIn || net.Swing < SwingTime ? net.Swing + dt : 0;
        // A fading wave: after 0.12 seconds the bulge is about 0.1, which stretches the net by a
        // tenth of its depth. At SwingTime it is below 0.001, so the reset can't be seen.
        const float bulge = 0.16f * std::sin(13 * net.Swing) * std::exp(-4 * net.Swing);
        net.Strands->Object().SetScale({1 + bulge, 1 + 0.1f * bulge, 1});
    }

    // A full change takes 0.2 seconds, so a frame of 0.02 seconds moves it by 0.1. Once the target
    // is reached the value stays equal, and the return below spares the material further work.
    const float clear = MoveToward(net.Clear, IsInGoal(net.End) ? 1 : 0, dt / ClearingTime);
    if (clear == net.Clear) return;
    net.Clear = clear;
    // The transparent material is used only while fading or clear; at 0 the net goes back to the
    // shared material.
    net.Strands->SetLook(clear > 0 ? *net.ClearLook : RenderKit::CosmeticMaterial());
    const float alpha = Lerp(1, ClearNet, clear) / Twine.A; // the vertices' alpha is the surface kind, so divide by it
    net.ClearLook->Set(Material::ColorId, Color::White.WithAlpha(alpha));
}

void SoccerPitchLook::LateUpdate() {
    for (Net& net : nets) MoveNet(net, Clock::Delta());
}
