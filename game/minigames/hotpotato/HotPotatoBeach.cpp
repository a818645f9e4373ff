/*
 * Builds the island once in the constructor and afterwards only moves and colours bombs. Sand,
 * fence, rocks and palms take their places from HotPotatoGame, so that what is seen matches what
 * the game collides with or films. In LateUpdate each entry of the game's bomb list drives the
 * prop with the same index. The game's state is only read here, never changed.
 */
#include "game/minigames/hotpotato/HotPotatoBeach.h"

#include "engine/base/Clock.h"
#include "engine/base/Random.h"
#include "engine/scene/SceneObject.h"
#include "game/core/Plane.h"
#include "game/minigames/hotpotato/HotPotatoGame.h"
#include "game/scene/ArenaKit.h"
#include "game/scene/ArtLibrary.h"
#include "game/scene/FxKit.h"
#include "game/scene/Ground.h"
#include "game/scene/MeshBuilder3D.h"
#include "game/scene/MinigameTextures.h"
#include "game/scene/Scatter.h"

#include <cmath>

namespace {
constexpr Color OddBark{0.68f, 0.5f, 0.32f}, EvenBark{0.55f, 0.38f, 0.24f}, Coconut{0.42f, 0.28f, 0.16f};
constexpr Color RockTint{0.92f, 0.88f, 0.84f}, PlainRock{0.62f, 0.6f, 0.58f};
constexpr Color Iron{0.16f, 0.17f, 0.3f}, Tin{0.75f, 0.76f, 0.8f, ArenaKit::Metal},
    Fuse{0.85f, 0.72f, 0.5f, ArenaKit::Felt}, Spark{1, 0.92f, 0.5f, ArenaKit::Glow};

// Both the mesh and Smoulder use this point, so the sparks stay on the tip when it moves.
constexpr Vec3 FuseTip{0.16f, 1.16f, 0.03f}; // where a bomb's fuse glows, relative to the bomb

const PropertyId TintId("_Tint"), FlashId("_Flash");
const Quat Straight{1, 0, 0, 0};

// Puts a rock on each spot where HotPotatoGame places a round obstacle. Without an art library or
// a fitting mesh, a flattened sphere takes its place.
void AddRocks(MeshBuilder3D& decor) {
    Chance draw(65);
    const ArtLibrary* art = ArtLibrary::Instance();
    // Gives each sphere a different number, so that the substitutes don't all look the same.
    int seed = 0;
    for (const Vec2 spot : HotPotatoGame::RockSpots) {
        const Vec3 place = Ground::ToWorld(spot, -0.15f);
        if (const Mesh* rock = art ? ArtLibrary::Pick(art->Rocks, draw.Source) : nullptr)
            decor.AppendMesh(*rock, Placed(place, Euler(0, draw() * 360, 0), {1.9f, 1.5f, 1.9f}), RockTint, 0);
        else
            decor.AddSphere(place + Up * 0.4f, {0.95f, 0.7f, 0.95f}, Straight, 6, 10, PlainRock, 0.12f, seed);
        ++seed;
    }
}

// Adds a palm leaf: a rib that bends down, with leaflets along both sides. They are long in the middle and short at the
// tip.
void AddFrond(MeshBuilder3D& decor, Vec3 top, float around, float size, float tone) {
    constexpr int Pairs = 10;
    const Color green(0.25f + 0.2f * tone, 0.62f + 0.18f * tone, 0.22f + 0.08f * tone);
    // Used with 0.78 at the rib and 1.3 at the tip, so the leaflets get lighter outward.
    const auto shaded = [&](float by) { return Color(green.R * by, green.G * by, green.B * by); };
    const Vec3 out = Ground::Dir(Plane::OfAngle(around)), side = glm::cross(out, Up);
    // A point on the rib, from 0 at the trunk to 1 at the tip. For size 1, the middle lies 0.87
    // out and 0.34 down, the tip 1.62 out and 0.9 down, so the leaf gets steeper toward its end.
    const auto rib = [&](float share) {
        return top + size * (out * (1.855f - 0.235f * share) * share - Up * (0.465f + 0.43f * share) * share);
    };
    for (int pair = 0; pair < Pairs; ++pair) {
        // Each leaflet is 15 % wider than its share of the rib and overlaps the next one, which
        // leaves no gaps.
        const float from = static_cast<float>(pair) / Pairs, to = from + 1.15f / Pairs, middle = (from + to) / 2;
        // The sine's argument stays between 0 and Pi, so pow never gets a negative base. For size
        // 1 the length goes from about 0.41 at the trunk over 0.62 near the middle to 0.26 at the
        // tip.
        const float length = 0.62f * size * std::pow(std::sin(Pi * (0.14f + 0.8f * middle)), 0.7f);
        const Vec3 along = Normalized(rib(to) - rib(from));
        for (const float hand : {-1.0f, 1.0f}) {
            const Vec3 tip = rib(middle) + length * (side * hand + along * 0.75f - Up * 0.35f);
            const Vec3 normal = Normalized(Up + side * hand * 0.55f + out * 0.2f);
            const std::uint32_t first = decor.AddVertex(rib(from), normal, shaded(0.78f), {0.2f + 0.5f * from, 0, 0});
            decor.AddVertex(rib(to), normal, shaded(0.78f), {0.2f + 0.5f * to, 0, 0});
            decor.AddVertex(tip, normal, shaded(1.3f), {0.35f + 0.5f * to, 0, 0});
            // The left side mirrors the right one, so the order of corners is swapped to make both
            // face the same way.
            if (hand < 0)
                decor.AddTriangle(first, first + 1, first + 2);
            else
                decor.AddTriangle(first, first + 2, first + 1);
        }
    }
}

// All palms share one source of random numbers. One draw more or less here changes the rest of
// this palm and the palms after it.
void AddPalm(MeshBuilder3D& decor, Vec3 root, float yaw, float size, Chance& draw) {
    const float height = 3.6f * size;
    const Vec3 lean = Euler(0, yaw, 0) * Vec3(0.9f * size, 0, 0);
    // The lean grows with the square of the height, so the trunk leaves the ground upright and
    // bends further up.
    const auto at = [&](float share) { return root + Up * height * share + lean * share * share; };
    for (int part = 1; part <= 7; ++part) {
        // The trunk narrows from 0.2 to 0.12 times the size. Each piece starts 8 % wider than it
        // ends, which nearly matches the piece below: for size 1, the second starts at 0.191 where
        // the first ends at 0.189.
        const float share = static_cast<float>(part) / 7, width = (0.2f - 0.08f * share) * size;
        decor.AddTube(at(share - 1.0f / 7), at(share), 1.08f * width, width, 8, part % 2 ? OddBark : EvenBark, false);
    }
    const Vec3 top = at(1);
    for (int frond = 0; frond < 8; ++frond) {
        const float around = Tau * static_cast<float>(frond) / 8 + draw() * 0.3f;
        AddFrond(decor, top, around, size, draw());
    }
    for (int nut = 0; nut < 3; ++nut)
        decor.AddSphere(
            top + size * (Ground::Dir(Plane::OfAngle(2.1f * static_cast<float>(nut))) * 0.22f - Up * 0.055f),
            Vec3(0.15f * size), Straight, 4, 7, Coconut);
}

// The ball's centre is as high as its radius, so the origin is the bomb's lowest point. The game's
// bomb position therefore means the underside, and scaling grows the bomb upward.
std::unique_ptr<Mesh> Bomb() {
    MeshBuilder3D bomb;
    bomb.AddSphere({0, 0.42f, 0}, Vec3(0.42f), Straight, 12, 18, Iron);
    bomb.AddCylinder({0, 0.78f, 0}, 0.15f, 0.13f, 12, Tin, Tin);
    bomb.AddTube({0, 0.78f, 0}, {0, 0.92f, 0}, 0.165f, 0.165f, 12, Tin, false);
    bomb.AddTube({0, 0.9f, 0}, {0.06f, 1.05f, 0.02f}, 0.045f, 0.042f, 6, Fuse, false);
    bomb.AddTube({0.06f, 1.05f, 0.02f}, FuseTip, 0.042f, 0.038f, 6, Fuse, true);
    bomb.AddSphere(FuseTip, Vec3(0.06f), Straight, 4, 6, Spark);
    return bomb.ToMesh("Bomb", true);
}

void Smoulder(const SceneObject& bomb, float dt) {
    // Goes through the world matrix, so the tip follows tilt, spin and scale. LateUpdate must set
    // these before it calls Smoulder.
    const Vec3 tip(bomb.WorldMatrix() * Vec4(FuseTip, 1));
    if (Random::Chance(0.9f)) {
        const float x = Random::Range(-1.0f, 1.0f), y = Random::Range(0.5f, 2.0f), z = Random::Range(-1.0f, 1.0f);
        const float size = Random::Range(0.12f, 0.24f);
        FxKit::Spark(tip, {x, y, z}, size, Random::Range(0.12f, 0.25f), {3, 2, 0.7f});
    }
    // Scaled by dt to give about six puffs per second: with a frame of 0.02 s the chance is 0.12.
    if (Random::Chance(6 * dt)) FxKit::Puff(tip, Up * 0.6f, 0.35f, 0.6f, {0.6f, 0.6f, 0.65f, 0.5f});
}
} // namespace

HotPotatoBeach::HotPotatoBeach(const HotPotatoGame& shown) : game(shown), bombMesh(Keep(Bomb())) { BuildIsland(); }

void HotPotatoBeach::BuildIsland() {
    const ArenaKit::Outline shore = ArenaKit::Circle(Vec2(0.0f), HotPotatoGame::IslandRadius, 96);
    Material& sand = Keep(ArenaKit::SandMaterial());
    Mesh& slab =
        Keep(ArenaKit::Slab("Beach", shore, 0.75f, -1.6f, Vec2(0.0f), Vec2(1 / MinigameTextures::SandTile), 61));
    ArenaKit::CreateSlab("Beach", Object(), slab, sand, sand);

    MeshBuilder3D fence;
    // The 28 segments must equal FenceSegments in HotPotatoGame.cpp; otherwise creatures would
    // bump into a fence that differs from the visible one.
    ArenaKit::Fence(fence, ArenaKit::Circle(Vec2(0.0f), HotPotatoGame::FenceRadius, 28), true, 1.6f, 1.05f, 62);
    ShowProps("Fence", fence);

    MeshBuilder3D decor, foam;
    ArenaKit::ShoreRocks(decor, shore, 8, 0.9f, 63, &foam);
    AddRocks(decor);
    Chance draw(64);
    for (const Vec2 place : game.Trees()) {
        // Drawn in a statement of its own, because C++ leaves the order in which arguments are
        // evaluated open.
        const float yaw = draw() * 360;
        AddPalm(decor, Ground::ToWorld(place, -0.05f), yaw, draw() * 0.3f + 0.9f, draw);
    }
    ShowNature("Decor", decor);
    ShowFoam(foam);
}

// Creates props up to this index on demand. They are never removed, only hidden, so a bomb that is
// lit again gets its old prop back.
MeshRenderer& HotPotatoBeach::BombAt(std::size_t index) {
    while (bombs.size() <= index) bombs.emplace_back(ArenaKit::CreateProp("Bomb", Object(), bombMesh, true));
    return *bombs[index];
}

void HotPotatoBeach::LateUpdate() {
    const auto clock = static_cast<float>(Clock::Time());
    for (std::size_t index = 0; index < game.Bombs().size(); ++index) {
        const HotPotatoGame::Bomb& bomb = game.Bombs()[index];
        MeshRenderer& look = BombAt(index);
        look.Object().SetActive(bomb.Lit);
        if (!bomb.Lit) continue;
        // Heat is 0 down to a fuse of 5 s and then climbs to 1; at 2 s it is 0.6. It strengthens
        // both the wobble and the red tint.
        const float fuse = std::max(bomb.Fuse, 0.0f), heat = 1 - Clamp01(fuse / 5), beat = heat * game.Pulse(bomb);
        look.Object().SetPosition(bomb.Position);
        look.Object().SetScale(game.Scale(bomb));
        look.Object().SetRotation(Euler(heat * 10 * std::sin(9 * clock), 40 * clock, 0));
        look.Overrides.Set(TintId, Color(1 + 0.6f * beat, 1 - 0.5f * beat, 1 - 0.55f * beat));
        // The flash joins in only for the last 3 s and never exceeds 0.25.
        look.Overrides.Set(FlashId, (1 - Clamp01(fuse / 3)) * game.Pulse(bomb) * 0.25f);
        // No time passes while the clock stands still, so no sparks pile up then.
        if (Clock::Delta() > 0) Smoulder(look.Object(), Clock::Delta());
    }
}
