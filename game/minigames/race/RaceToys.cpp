/*
 * Builds the race course's models out of boxes, tubes, drums and balls. The Add functions write
 * fixed parts into a builder that the caller passes in, at their place on the course, while the
 * others return a builder of their own for the caller to place. A point on the ground becomes x
 * and z here, with height as y. Several sizes repeat those of the solid obstacles in RaceTrack, so
 * a change to one side needs the same change on the other, or racers would bump into something
 * other than what they see.
 */
#include "game/minigames/race/RaceToys.h"

#include "game/core/Plane.h"
#include "game/scene/ArenaKit.h"
#include "game/scene/Ground.h"
#include "game/scene/MeshBuilder3D.h"
#include "game/scene/Scatter.h"

#include <cmath>

namespace {
constexpr float HalfWidth = RaceTrack::HalfWidth, Line = RaceTrack::FinishY;
constexpr Color Violet{0.55f, 0.35f, 1}, Yellow{1, 0.85f, 0.25f}, Red{1, 0.3f, 0.35f};
// Colours of the stripes on the two sweepers, and the pale one between them.
constexpr Color Sides[] = {{1, 0.28f, 0.35f}, {0.2f, 0.75f, 0.85f}}, Pale{1, 0.97f, 0.95f};
// The alpha of such colours carries a constant from ArenaKit, so it must be kept when a shade is
// derived from them.
constexpr Color Beam{0.48f, 0.32f, 0.2f, ArenaKit::Felt};
constexpr Color WallSide{1, 0.45f, 0.72f}, WallTop{1, 0.8f, 0.9f}, SlitPost{1, 0.85f, 0.2f};
constexpr Color DoorSide{1, 0.72f, 0.2f}, DoorTop{1, 0.9f, 0.55f};
constexpr Color ArchViolet{0.62f, 0.4f, 1}, ArchYellow{1, 0.82f, 0.25f}, Black{0.12f, 0.12f, 0.16f};
constexpr Color Pennant{0.3f, 0.85f, 0.45f, ArenaKit::Felt};

const Quat Straight{1, 0, 0, 0};

bool IsEven(int number) { return number % 2 == 0; }
Color Chequer(int row, int column) { return IsEven(row + column) ? Black : Color::White; }

void AddBall(MeshBuilder3D& toys, Vec3 center, Vec3 radii, int rows, int columns, Color color) {
    toys.AddSphere(center, radii, Straight, rows, columns, color);
}
} // namespace

// Shades and turns are drawn from the seed, two draws for each plank, so adding a draw changes the
// look of the planks after it.
void RaceToys::AddPlankBridge(MeshBuilder3D& toys, const Rect& box, int seed) {
    Chance draw(seed);
    const float x = box.Center().x;
    // Planks are 0.36 deep and 0.42 apart, which leaves gaps of about 0.06. Their centers lie at
    // -0.06 with a height of 0.12, so the tops are level with the ground at 0.
    for (float y = box.Y + 0.18f; y < box.YMax() - 0.1f; y += 0.42f) {
        const float shade = 0.85f + 0.25f * draw();
        toys.AddSoftBox({x, -0.06f, y}, {box.Width + 0.1f, 0.12f, 0.36f}, Euler(0, (draw() - 0.5f) * 3, 0), 0.035f,
                        {0.86f * shade, 0.64f * shade, 0.4f * shade, ArenaKit::Felt},
                        {0.78f * shade, 0.56f * shade, 0.34f * shade, ArenaKit::Felt});
    }
    for (const float side : {-1.0f, 1.0f}) {
        // The beams run 0.25 inside the edges: 0.9 from the middle for a bridge 2.3 wide. Their
        // tops at -0.12 touch the undersides of the planks.
        const float beam = x + side * (box.Width * 0.5f - 0.25f);
        toys.AddBox({beam, -0.22f, box.Center().y}, {0.22f, 0.2f, box.Height}, Straight, Beam, Beam);
        // A bridge 7.2 long gets posts at 0.3, 2.7 and 5.1 on each side. They end inside the beam,
        // so no gap shows between them.
        for (float y = box.Y + 0.3f; y < box.YMax(); y += 2.4f)
            toys.AddTube({beam, -1.6f, y}, {beam, -0.2f, y}, 0.15f, 0.13f, 7, Beam, false);
    }
}

void RaceToys::AddFences(MeshBuilder3D& toys, const RaceTrack::Piece& piece) {
    using Piece = RaceTrack::Piece;
    // The inset equals the one in RaceTrack::AddFences, which keeps the visible fence on the solid
    // one.
    constexpr float Inset = 0.25f, Spacing = 1.6f, Height = 0.95f;
    const Vec2 min = piece.Box.Min() + Inset, max = piece.Box.Max() - Inset;
    const auto add = [&](Vec2 from, Vec2 to, int seed) {
        ArenaKit::Fence(toys, std::array{from, to}, false, Spacing, Height, seed);
    };
    // Taken from where the piece begins, so that pads differ: the one from y = 46 uses 460 for its
    // left fence and 461 for its right.
    const int seed = static_cast<int>(10 * piece.Box.Y);
    if (piece.Fences & Piece::Sides) {
        // Shortened by 0.05 at both ends, so that the side fences don't end exactly in the corners
        // where the back and front ones do.
        add({min.x, min.y + 0.05f}, {min.x, max.y - 0.05f}, seed);
        add({max.x, min.y + 0.05f}, {max.x, max.y - 0.05f}, seed + 1);
    }
    if (piece.Fences & Piece::Back) add(min, {max.x, min.y}, 7);
    if (piece.Fences & Piece::Front) add({min.x, max.y}, max, 8);
}

void RaceToys::AddStartGate(MeshBuilder3D& toys) {
    // Six drums of 0.55 make each column 3.3 high. The ball around 3.5 with a radius of 0.5
    // reaches down to 3 and hides the top.
    for (const float x : {-5.35f, 5.35f}) {
        for (int level = 0; level < 6; ++level)
            toys.AddDrum({x, 0.55f * static_cast<float>(level), RaceTrack::StartGateY}, 0.42f, 0.55f, 0.09f, 14,
                         IsEven(level) ? Violet : Yellow, Yellow);
        AddBall(toys, {x, 3.5f, RaceTrack::StartGateY}, Vec3(0.5f), 8, 12, Yellow);
    }
    // Ten blocks, each 1 wide, reach from -5 to 5. The columns' inner edges are at 4.93, so the
    // ends of the beam disappear in them.
    for (int part = 0; part < 10; ++part) {
        const Color color = IsEven(part) ? Violet : Yellow;
        toys.AddSoftBox({static_cast<float>(part) - 4.5f, 3.05f, RaceTrack::StartGateY}, {1, 0.55f, 0.22f}, Straight,
                        0.06f, color, color);
    }
}

// Spans the whole width of the course like the solid start gate. It lies at z = 0, so the caller
// must move it to StartGateY.
MeshBuilder3D RaceToys::StartBar() {
    MeshBuilder3D bar;
    constexpr float Part = 2 * HalfWidth / 12;
    for (int part = 0; part < 12; ++part) {
        const float x = Part * static_cast<float>(part) - HalfWidth;
        bar.AddTube({x, 0.55f, 0}, {x + Part, 0.55f, 0}, 0.2f, 0.2f, 10, IsEven(part) ? Red : Color::White, false);
    }
    return bar;
}

// The drums narrow from 0.78 to 0.68 and so stay within the solid hub's radius of 0.8. The sweeper
// number picks from Sides and must be 0 or 1.
void RaceToys::AddHub(MeshBuilder3D& toys, Vec2 center, int sweeper) {
    for (int level = 0; level < 3; ++level)
        toys.AddDrum(Ground::ToWorld(center, 0.42f * static_cast<float>(level)),
                     0.78f - 0.05f * static_cast<float>(level), 0.42f, 0.08f, 18, IsEven(level) ? Sides[sweeper] : Pale,
                     Pale);
}

// Models the arms at angle 0, with the first bar along x, so that turning the model turns them
// together. The bars divide half a turn between them, as in BarDirection: two bars cross at a
// right angle.
MeshBuilder3D RaceToys::SweeperArm(int sweeper, int bars) {
    constexpr int Parts = 14;
    constexpr float Arm = RaceTrack::Sweeper::Arm;
    const Color color = Sides[sweeper];
    MeshBuilder3D arm;
    for (int bar = 0; bar < bars; ++bar) {
        // Each further bar lies 0.04 higher, so that their surfaces don't coincide where they
        // cross.
        const float turn = static_cast<float>(bar) * Pi / static_cast<float>(bars),
                    height = 0.5f + 0.04f * static_cast<float>(bar);
        const Vec3 along(std::cos(turn), 0, std::sin(turn));
        for (int part = 0; part < Parts; ++part) {
            // Maps 0 to one tip, 7 to the hub and 14 to the other tip.
            const auto end = [&](int number) {
                return along * (Arm * (2 * static_cast<float>(number) / Parts - 1)) + Up * height;
            };
            arm.AddTube(end(part), end(part + 1), 0.34f, 0.34f, 12, IsEven(part) ? color : Pale, false);
        }
        // The caps continue the stripes: part 0 at the negative tip is coloured, part 13 at the
        // positive one is pale.
        for (const float end : {-Arm, Arm})
            arm.AddSphere(along * end + Up * height, {0.34f, 0.34f, 0.2f}, LookRotation(along), 8, 12,
                          end < 0 ? color : Pale);
    }
    arm.AddDrum({0, 0.15f, 0}, 0.5f, 0.75f, 0.08f, 16, Pale, color);
    AddBall(arm, {0, 1, 0}, {0.45f, 0.3f, 0.45f}, 8, 14, Yellow.WithAlpha(ArenaKit::Metal));
    return arm;
}

void RaceToys::AddGateWall(MeshBuilder3D& toys, const RaceTrack::Gate& gate) {
    // Spans are given for a Side of 1. A Side of -1 turns a span from 1 to 3 into -1 to -3, so the
    // ends are sorted to keep the width positive.
    for (const Vec2 span : RaceTrack::GateWall) {
        const float a = std::min(gate.Side * span.x, gate.Side * span.y),
                    b = std::max(gate.Side * span.x, gate.Side * span.y);
        toys.AddSoftBox({(a + b) / 2, 0.65f, gate.Y}, {b - a, 1.3f, 0.44f}, Straight, 0.08f, WallTop, WallSide);
        toys.AddTube({a + 0.05f, 1.3f, gate.Y}, {b - 0.05f, 1.3f, gate.Y}, 0.23f, 0.23f, 8, WallTop, true);
    }
    for (const float edge : {-0.75f, 0.75f})
        toys.AddSoftBox({gate.SlitX() + edge, 0.66f, gate.Y}, {0.12f, 1.34f, 0.5f}, Straight, 0.03f, SlitPost,
                        SlitPost);
}

MeshBuilder3D RaceToys::Door() {
    MeshBuilder3D door;
    door.AddSoftBox({0, 0.6f, 0}, {2.48f, 1.2f, 0.4f}, Straight, 0.08f, DoorTop, DoorSide);
    // The stripes lie on the door's face at z = -0.2, the side from which racers come.
    for (const float x : {-0.9f, -0.3f, 0.3f, 0.9f})
        door.AddBox({x, 0.6f, -0.21f}, {0.18f, 1.1f, 0.02f}, Euler(0, 0, 30), DoorTop, DoorTop);
    return door;
}

// Two rows of 0.5 meet exactly at the finish line, and twenty columns reach from -5 to 5. The
// tiles rise 0.012 above the ground, so that they don't flicker against it.
void RaceToys::AddFinishLine(MeshBuilder3D& toys) {
    for (int row = 0; row < 2; ++row)
        for (int column = 0; column < 20; ++column)
            toys.AddBox(
                {0.5f * static_cast<float>(column) - 4.75f, 0.006f, Line - 0.25f + 0.5f * static_cast<float>(row)},
                {0.5f, 0.012f, 0.5f}, Straight, Chequer(row, column), Chequer(row, column));
}

MeshBuilder3D RaceToys::FinishArch() {
    MeshBuilder3D arch;
    for (const float x : {-5.2f, 5.2f})
        for (int ball = 0; ball < 7; ++ball)
            AddBall(arch, {x, 0.35f + 0.62f * static_cast<float>(ball), 0}, {0.62f, 0.4f, 0.62f}, 7, 12,
                    IsEven(ball) ? ArchViolet : ArchYellow);
    // Seventeen balls form the arc. The first and last sit above the columns at a height of 4.5,
    // and ball 8 is the top at x = 0 and 5.1.
    for (int ball = 0; ball <= 16; ++ball) {
        const float along = static_cast<float>(ball) / 16;
        AddBall(arch, {10.4f * along - 5.2f, 4.5f + 0.6f * std::sin(Pi * along), 0}, {0.48f, 0.5f, 0.5f}, 7, 12,
                IsEven(ball) ? ArchViolet : ArchYellow);
    }
    // Twelve columns of 1 / 1.2 make a banner 10 wide, centered on x = 0.
    for (int row = 0; row < 2; ++row)
        for (int column = 0; column < 12; ++column)
            arch.AddBox({(static_cast<float>(column) + 0.5f) / 1.2f - 5, 3.7f - 0.4f * static_cast<float>(row), 0},
                        {1 / 1.2f, 0.4f, 0.08f}, Straight, Chequer(row, column), Chequer(row, column));
    return arch;
}

void RaceToys::AddCheckpointFlags(MeshBuilder3D& toys, const RaceTrack::Checkpoint& checkpoint) {
    for (const float x : {-1.6f, 1.6f}) {
        const Vec2 foot(x, checkpoint.ReachedAt + 0.3f);
        // No pole where it would stand in the air. The first checkpoint, at -99, lies off the
        // course and so gets no flags.
        if (!RaceTrack::IsGround(foot)) continue;
        const Vec3 top = Ground::ToWorld(foot, 1.3f);
        toys.AddTube(Ground::ToWorld(foot), top, 0.04f, 0.04f, 6, Color::White, true);
        // Read before the corners are added, because the triangles below refer to them by index.
        const std::uint32_t first = toys.VertexCount();
        for (const Vec3 corner : {Vec3(0.0f), Vec3(x < 0 ? -0.43f : 0.43f, -0.18f, 0.25f), Vec3(0, -0.38f, 0)})
            toys.AddVertex(top + corner, Up, Pennant); // turned, so that racers don't see the flag edge-on
        // Added in both windings, so that the flag is visible from either side.
        toys.AddTriangle(first, first + 1, first + 2);
        toys.AddTriangle(first, first + 2, first + 1);
    }
}

MeshBuilder3D RaceToys::Bumper() {
    constexpr Vec3 Dome(0.66f, 0.44f, 0.66f);
    constexpr float Middle = 0.52f;
    MeshBuilder3D bumper;
    bumper.AddCylinder(Vec3(0.0f), 0.34f, 0.5f, 14, {1, 0.95f, 0.85f, ArenaKit::Felt},
                       {1, 0.95f, 0.85f, ArenaKit::Felt});
    AddBall(bumper, {0, Middle, 0}, Dome, 10, 18, {1, 0.3f, 0.36f});
    Chance draw(19);
    for (int stud = 0; stud < 9; ++stud) {
        // Successive studs go 2.4 radians further around the dome, which spreads them without
        // lining them up.
        const float around = 2.4f * static_cast<float>(stud), down = 0.35f + 0.6f * draw();
        const Vec3 way(std::sin(down) * std::cos(around), std::cos(down), std::sin(down) * std::sin(around));
        // Scaling the unit vector by the dome's radii gives a point on its surface. Dividing by
        // them gives the normal there, since the dome is flattened. The extra turn of 90 degrees
        // lays the stud's thin axis along that normal.
        bumper.AddSphere(Up * Middle + way * Dome, {0.12f, 0.05f, 0.12f},
                         LookRotation(Normalized(way / Dome)) * Euler(90, 0, 0), 3, 8, Color::White);
    }
    return bumper;
}

MeshBuilder3D RaceToys::Boulder() {
    MeshBuilder3D boulder;
    // The radius is that of the rolling ball which RaceTrack sets up.
    boulder.AddSphere(Vec3(0.0f), Vec3(0.85f), Straight, 10, 14, {0.7f, 0.58f, 0.48f, ArenaKit::Felt}, 0.07f, 3);
    boulder.AddSphere({0, 0.55f, 0}, {0.62f, 0.38f, 0.62f}, Straight, 6, 12, {0.42f, 0.6f, 0.3f, ArenaKit::Felt}, 0.1f,
                      4);
    // The ends reach 0.86, just past the radius of 0.85, so that they show on both sides.
    boulder.AddTube({-0.86f, 0, 0}, {0.86f, 0, 0}, 0.3f, 0.3f, 12, {0.86f, 0.74f, 0.58f, ArenaKit::Felt}, true);
    return boulder;
}
