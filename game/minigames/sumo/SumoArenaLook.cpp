/*
 * Builds the island's meshes once, then moves and colours them to match the arena's state. The
 * constructor makes the two materials first, because BuildRing uses them, then a root object for
 * each ring and the rocks at the shore. LateUpdate reads the state of the rings and sets place,
 * tilt and scale of their roots anew. Between frames a ring carries over its tilt axis and its
 * colour overrides, so Animate has to clear both when they no longer apply.
 */
#include "game/minigames/sumo/SumoArenaLook.h"

#include "engine/base/Clock.h"
#include "engine/base/Noise.h"
#include "engine/base/Random.h"
#include "engine/scene/SceneObject.h"
#include "game/look/ArenaTextures.h"
#include "game/minigames/sumo/SumoArenaPlants.h"
#include "game/scene/ArenaKit.h"
#include "game/scene/ArtLibrary.h"
#include "game/scene/MeshBuilder3D.h"
#include "game/scene/RenderKit.h"

#include <cmath>
#include <fmt/format.h>

namespace {
constexpr std::uint32_t Segments = 128; // around each ring
constexpr float Bevel = 0.07f;          // height and depth of the bevel on a ring's outer edge
constexpr float Skirt = 0.2f; // how far the top reaches down at its inner edge, so that no gap shows between two rings
constexpr float WallWave = 0.06f; // how uneven the walls are
constexpr int ShoreRocks = 9;

constexpr Color WarningTint(1, 0.62f, 0.58f), WarningGlow(0.55f, 0.06f, 0.04f);
constexpr float FallDepth = 3, FallTilt = 2.5f; // world units, degrees

const PropertyId TintId("_Tint"), EmissionId("_Emission"), FromAboveId("_FromAbove"), SpreadId("_Spread");
// Fraction of the floor's texture that covers one world unit.
constexpr float Spread = 1 / (2 * ArenaTextures::FloorExtent);

// The remainder makes segment 128 give exactly the direction of segment 0, so that a closing
// column leaves no gap.
Vec3 Outward(std::uint32_t segment) {
    const float turn = Tau * static_cast<float>(segment % Segments) / Segments;
    return {std::cos(turn), 0, std::sin(turn)};
}

void AddTop(MeshBuilder3D& builder, float inner, float outer) {
    struct Row {
        float Radius, Height, Tilt;
        float Painted; // radius at which the texture is read
    };
    // The rows run from the inner edge outward: down the skirt, across the flat top and over the
    // bevel. On ring 0 the top is flat from 6.5 to 7.43 and drops by 0.07 until 7.5. The skirt
    // reads the texture slightly further in, or a single line of it would be stretched down the
    // side.
    const Row rows[] = {{inner, -Skirt, 0, inner - 0.03f},
                        {inner, 0, 0, inner},
                        {outer - Bevel, 0, 0, outer - Bevel},
                        {outer - 0.35f * Bevel, -0.25f * Bevel, 0.5f, outer - 0.35f * Bevel},
                        {outer, -Bevel, 1.2f, outer}};
    const std::uint32_t first = builder.VertexCount();
    for (const auto& [radius, height, tilt, painted] : rows)
        for (std::uint32_t segment = 0; segment < Segments; ++segment) {
            const Vec3 way = Outward(segment);
            // The texture is laid flat over the whole island with its middle at the centre, so the
            // picture runs on from one ring to the next.
            builder.AddVertex(way * radius + Up * height, Normalized(Up + way * tilt), Color::White,
                              Vec3(Vec2(way.x, way.z) * painted * Spread + 0.5f, 0));
        }
    // The innermost ring has an inner radius of 0 and no inner edge, so the quads of its skirt are
    // left out.
    for (std::uint32_t row = inner > 0 ? 0 : 1; row + 1 < std::size(rows); ++row)
        for (std::uint32_t segment = 0; segment < Segments; ++segment) {
            const std::uint32_t here = first + row * Segments, next = (segment + 1) % Segments;
            builder.AddQuad(here + segment, here + next, here + Segments + next, here + Segments + segment);
        }
}

void AddWall(MeshBuilder3D& builder, float radius, bool facesOut, int seed) {
    constexpr float Heights[] = {-Bevel, -0.35f, -0.8f, -1.3f, ArenaKit::WallBottom};
    // A whole number of repeats lets the texture meet itself where the wall closes.
    const auto repeats = static_cast<float>(std::max(RoundToInt(Tau * radius / ArenaTextures::WallWidth), 1));
    const std::uint32_t first = builder.VertexCount();
    // Unlike the top, the wall has a 129th column. It lies exactly on the first one, as the noise
    // also wraps around, but carries the texture's end instead of its start. Sharing the first
    // column would squeeze all repeats backwards into the last segment.
    for (std::size_t row = 0; row < std::size(Heights); ++row)
        for (std::uint32_t segment = 0; segment <= Segments; ++segment) {
            const Vec3 way = Outward(segment);
            const float wave =
                Noise::Value(static_cast<float>(segment % Segments) * 0.35f, static_cast<float>(row) * 1.7f, seed);
            // The upper row stays at the exact radius, where it meets the lower edge of the bevel.
            const float push = row == 0 ? 0 : (wave * 2 - 1) * WallWave;
            builder.AddVertex(
                way * (radius + push) + Up * Heights[row], facesOut ? way : -way, Color::White,
                {repeats * static_cast<float>(segment) / Segments, (Heights[row] - ArenaKit::WallBottom) * 0.5f, 0});
        }
    for (std::uint32_t row = 0; row + 1 < std::size(Heights); ++row)
        for (std::uint32_t segment = 0; segment < Segments; ++segment) {
            const std::uint32_t high = first + row * (Segments + 1) + segment, low = high + Segments + 1;
            // The order of the corners decides which side of a quad is its front, so it is
            // reversed for walls that face inward.
            if (facesOut)
                builder.AddQuad(low, high, high + 1, low + 1);
            else
                builder.AddQuad(low, low + 1, high + 1, high);
        }
}
} // namespace

SumoArenaLook::SumoArenaLook(const SumoArena& shown) : arena(shown) {
    top = ArenaKit::StoneMaterial(ArenaTextures::FloorAlbedo(SumoArena::RingRadii),
                                  ArenaTextures::FloorNormal(SumoArena::RingRadii), 1.1f, 0);
    top->Set(FromAboveId, 1.0f);
    top->Set(SpreadId, Vec4(Spread));
    wall = ArenaKit::WallMaterial();
    for (int ring = 0; ring < SumoArena::RingCount; ++ring) BuildRing(ring);
    BuildShore();
    // Brings the new objects in line with the arena's state right away.
    LateUpdate();
}

SumoArenaLook::~SumoArenaLook() = default;

// The list owns the mesh through a pointer, so the returned reference stays valid when the list
// grows.
Mesh& SumoArenaLook::Keep(std::unique_ptr<Mesh> mesh) { return *meshes.emplace_back(std::move(mesh)); }

void SumoArenaLook::BuildRing(int number) {
    const auto index = static_cast<std::size_t>(number);
    const float outer = SumoArena::RingRadii[index],
                inner = number + 1 < SumoArena::RingCount ? SumoArena::RingRadii[index + 1] : 0;
    SceneObject& root = SceneObject::Create(fmt::format("Ring_{}", number), &Object());
    // This reference points into the vector and would dangle if another ring were added before the
    // end of this method.
    Ring& ring = rings.emplace_back(Ring{root});

    MeshBuilder3D stone;
    AddTop(stone, inner, outer);
    // Animate addresses the walls by the same Part values, so the submeshes here have to match
    // them.
    stone.SetSubmesh(OuterWall);
    AddWall(stone, outer, true, number + 300);
    if (inner > 0) {
        stone.SetSubmesh(InnerWall);
        // The next ring's outer wall has the same nominal radius, so this one is set slightly
        // further out.
        AddWall(stone, inner + 0.012f, false, number + 300);
    }
    ring.Stone =
        ArenaKit::CreateSlab("Stone", root, Keep(stone.ToMesh(fmt::format("ArenaRing{}", number), true)), *top, *wall);

    MeshBuilder3D props;
    const ArtLibrary* art = ArtLibrary::Instance();
    if (number == 0 && art && ArtLibrary::IsUsable(art->ArenaRim.get())) {
        MeshRenderer& rim = ArenaKit::CreateLitVertex("RimStones", root, *art->ArenaRim, false);
        const float size = outer / ArtLibrary::RimDesignRadius;
        // The model is fitted to the ring's radius in the plane only and keeps its height.
        rim.Object().SetScale({size, 1, size});
        ring.Props.emplace_back(rim);
    } else if (number == 0) {
        SumoArenaPlants::AddRimBlocks(props, outer);
    }
    SumoArenaPlants::AddFoliage(props, number, outer);
    // Rings without plants or stones get no second renderer.
    if (props.VertexCount() == 0) return;
    ring.Props.emplace_back(
        ArenaKit::CreateLitVertex("Props", root, Keep(props.ToMesh(fmt::format("ArenaProps{}", number), true)), true));
}

// Rocks and foam hang on the island's own object, not on a ring's root, so they stay in place when
// ring 0 falls.
void SumoArenaLook::BuildShore() {
    MeshBuilder3D rocks, foam;
    const ArenaKit::Outline edge = ArenaKit::Circle(Vec2(0.0f), SumoArena::RingRadii[0], Segments);
    ArenaKit::ShoreRocks(rocks, edge, ShoreRocks, 0.6f, 4242, &foam);
    if (rocks.VertexCount() == 0) return;
    ArenaKit::CreateLitVertex("ShoreRocks", Object(), Keep(rocks.ToMesh("ShoreRocks", true)), true);
    ArenaKit::CreateFoam("Foam", Object(), Keep(foam.ToMesh("Foam", true)));
}

// The stone takes tint and glow separately. The props get their sum as one tint, which at full
// warning is (1.55, 0.68, 0.62).
void SumoArenaLook::Tint(Ring& ring, Color tint, Color glow) {
    ring.Stone->Overrides.Set(TintId, tint);
    ring.Stone->Overrides.Set(EmissionId, glow);
    for (const Ref<MeshRenderer>& props : ring.Props)
        props->Overrides.Set(TintId, Color(tint.R + glow.R, tint.G + glow.G, tint.B + glow.B));
}

void SumoArenaLook::LateUpdate() {
    const auto clock = static_cast<float>(Clock::Time());
    for (int ring = 0; ring < SumoArena::RingCount; ++ring) Animate(ring, clock);
}

void SumoArenaLook::Animate(int number, float clock) {
    Ring& ring = rings[static_cast<std::size_t>(number)];
    const SumoArena::Ring& rules = arena.Rings()[static_cast<std::size_t>(number)];
    using State = enum SumoArena::Ring::State;
    ring.Root->SetActive(rules.State != State::Gone);
    // With ring 2 outermost, rings 0 to 2 show their outer walls, as the falling ones have moved
    // away from their neighbours. The walls further in are covered by the ring around them.
    ring.Stone->SetLook(number <= arena.OuterRing() ? wall.get() : nullptr, OuterWall);
    // An inner wall comes into view only when its ring sinks past the next one.
    ring.Stone->SetLook(rules.State == State::Falling ? wall.get() : nullptr, InnerWall);

    Vec3 place(0.0f), scale(1.0f);
    Quat turn = Euler(0, 0, 0);
    const auto glow = [&](float share) {
        Tint(ring, Lerp(Color::White, WarningTint, share), Lerp(Color::Black, WarningGlow, share));
    };
    bool isGlowing = rules.State == State::Warning;
    switch (rules.State) {
    case State::Standing:
        // In sudden death the last ring shrinks and pulses in a warm colour.
        if (number == arena.OuterRing())
            scale.x = scale.z = arena.CurrentRadius() / SumoArena::RingRadii[static_cast<std::size_t>(number)];
        // The ratio is exactly 1 until sudden death shrinks the last ring. At a radius of 1.3 it
        // is 1.3 / 2.6 = 0.5.
        isGlowing = scale.x < 1;
        if (isGlowing) glow(0.25f + 0.2f * std::sin(clock * 5));
        break;
    case State::Warning: {
        glow(std::sin(clock * 14) * 0.5f + 0.5f);
        place.x = std::sin(clock * 47) * 0.015f;
        break;
    }
    case State::Falling: {
        // A zero axis means that this fall has not been drawn yet. The random axis is chosen once
        // and kept, or the ring would jitter between directions in each frame.
        if (ring.TiltAxis == Vec3(0.0f)) {
            const float around = Random::Range(0.0f, Tau);
            ring.TiltAxis = {std::cos(around), 0, std::sin(around)};
        }
        const float share = Clamp01(rules.FallTime / SumoArena::RingFallTime);
        // The depth grows with the square of the time, like a real fall. Halfway through, the ring
        // is 3 * 0.25 = 0.75 units down, tilted by 1.25 degrees, and its shaking has faded to
        // half.
        place = {std::sin(clock * 50) * 0.04f * (1 - share), -FallDepth * share * share, 0};
        turn = glm::angleAxis(Radians(FallTilt * share), ring.TiltAxis);
        break;
    }
    case State::Gone:
        break;
    }
    // Removes the colours left from a warning or a pulse, also when a warned ring begins to fall.
    // Rings without overrides skip the work.
    if (!isGlowing && !ring.Stone->Overrides.Values().empty()) {
        ring.Stone->Overrides.ClearValues();
        for (const Ref<MeshRenderer>& props : ring.Props) props->Overrides.ClearValues();
    }
    // Forgets the axis, so that the ring's next fall, after a reset, chooses a new one.
    if (rules.State != State::Falling) ring.TiltAxis = Vec3(0.0f);
    ring.Root->SetPosition(place);
    ring.Root->SetRotation(turn);
    ring.Root->SetScale(scale);
}
