/*
 * Draws the arena of the hill game: meshes and materials are built once in the constructor, and
 * LateUpdate then moves and recolors them from the state of KingHillGame. The island and the marks
 * of the spots stay still. Ring, glow, beam and crown are children of one object, so moving that
 * object carries them all along. The marker of the next spot stands apart from it, because it
 * shows up somewhere else. Nothing here changes the game, which is held by reference and must
 * outlive this look.
 */
#include "game/minigames/koth/HillLook.h"

#include "engine/base/Clock.h"
#include "engine/scene/SceneObject.h"
#include "game/core/NorbleBody.h"
#include "game/core/Plane.h"
#include "game/core/RoundManager.h"
#include "game/look/NorbleRenderer.h"
#include "game/look/ProceduralTextures.h"
#include "game/minigames/koth/KingHillGame.h"
#include "game/scene/ArenaKit.h"
#include "game/scene/CrownDisplay.h"
#include "game/scene/Ground.h"
#include "game/scene/MeshBuilder.h"
#include "game/scene/MeshBuilder3D.h"
#include "game/scene/MinigameTextures.h"
#include "game/scene/RenderKit.h"
#include "game/scene/RoundPaving.h"

#include <cmath>

namespace {
constexpr float Radius = HillZone::Radius;
constexpr Color Mark{0.78f, 0.58f, 0.32f, ArenaKit::Metal}, Brass{1, 0.78f, 0.3f, ArenaKit::Metal},
    Stud{1, 0.95f, 0.6f, ArenaKit::Glow}, Free{1, 0.85f, 0.35f};
constexpr Color Bronze{0.75f, 0.62f, 0.5f};
constexpr Color Rosy{0.95f, 0.89f, 0.86f}; // tint of the floor toward the island's edge
// Lifts the marks slightly off the ground, since surfaces in the same plane would flicker.
constexpr float MarkHeight = 0.012f;
constexpr int BeamOrder = SortOrder::Effects - 10, GlowOrder = SortOrder::Shadow + 2;

const PropertyId TintId("_Tint"), SunlitId("_Sunlit"), CalmId("_Calm");

// Paving of each spot where the circle can stop: two rings of slabs around a smooth stone.
constexpr SlabRow Rosette[] = {
    {0, 0.66f, -1, {1, 0.98f, 0.85f}}, {0.66f, 1.42f, 1, {1, 0.98f, 0.84f}}, {1.42f, 2.24f, 3, {1.06f, 1.06f, 0.95f}}};

// Adds a crown-shaped inlay to the floor.
void AddEmblem(MeshBuilder3D& marks, Vec2 center) {
    // The points run from the left foot of the crown over its three spikes to the right foot.
    constexpr Vec2 Outline[] = {{-0.34f, -0.14f}, {-0.42f, 0.22f}, {-0.19f, 0.06f}, {0, 0.34f},
                                {0.19f, 0.06f},   {0.42f, 0.22f},  {0.34f, -0.14f}};
    const auto add = [&](Vec2 place) { return marks.AddVertex(Ground::ToWorld(center + place, MarkHeight), Up, Mark); };
    // The triangles fan out from the middle of the crown's base. This works for the notched
    // outline because every point of it can be seen from there. The indices rely on the outline
    // being added right after this vertex: seven points give six triangles.
    const std::uint32_t foot = add({0, -0.14f});
    for (const Vec2 point : Outline) add(point);
    for (std::uint32_t point = 1; point < std::size(Outline); ++point)
        marks.AddTriangle(foot, foot + point, foot + point + 1);
    // A separate bar below the crown, with a gap of 0.06 between them.
    const std::uint32_t band = add({-0.34f, -0.3f});
    for (const Vec2 corner : {Vec2(-0.34f, -0.2f), Vec2(0.34f, -0.2f), Vec2(0.34f, -0.3f)}) add(corner);
    marks.AddQuad(band, band + 1, band + 2, band + 3);
}
} // namespace

HillLook::HillLook(const KingHillGame& shown) : game(shown) {
    BuildIsland();
    BuildSpotMarks();
    BuildZone();
    BuildNextSpot();
}

void HillLook::BuildIsland() {
    const ArenaKit::Outline shore = ArenaKit::RoundedRect(Vec2(0.0f), KingHillGame::IslandHalf,
                                                          KingHillGame::IslandCorner, 10),
                            outline = ArenaKit::Subdivide(shore, 0.6f);
    Material& top = Keep(ArenaKit::PaverMaterial());
    top.Set(SunlitId, Vec4(1, 0.79f, 0.7f, 0)); // makes the island's stone look rose
    top.Set(CalmId, Vec4(0.93f, 0.74f, 0.62f, 0.45f));
    Material& wall = Keep(ArenaKit::WallMaterial());
    MeshBuilder3D floor;
    for (const Vec2 spot : HillZone::Spots) AddRoundPaving(floor, spot, Rosette);
    // Remembers where the slab's vertices begin. The paving has to be added before this, or the
    // loop below would tint it as well.
    const std::uint32_t middle = floor.VertexCount();
    ArenaKit::AddSlab(floor, outline, 0.08f, ArenaKit::WallBottom, Vec2(0.0f), Vec2(1 / MinigameTextures::PaverTile),
                      41);
    // The slab's first vertex keeps its own color, so the rose tint blends in from there toward
    // the others.
    for (std::uint32_t vertex = middle + 1; vertex < floor.VertexCount(); ++vertex) floor.Colors[vertex] = Rosy;
    ArenaKit::CreateSlab("Island", Object(), Keep(floor.ToMesh("HillIsland", true)), top, wall);

    MeshBuilder3D props, foam;
    ArenaKit::RimStones(props, outline, 0.95f, 42);
    ArenaKit::EdgeFoliage(props, outline, 1.25f, 0.75f, 0.25f, 43);
    // Also fills the foam mesh, so ShowFoam has to come later.
    ArenaKit::ShoreRocks(props, shore, 10, 1.1f, 44, &foam);
    ShowNature("Props", props);
    ShowFoam(foam);
}

// Marks the spots where the circle can stop.
void HillLook::BuildSpotMarks() {
    constexpr std::uint32_t Segments = 64;
    MeshBuilder3D marks;
    for (const Vec2 spot : HillZone::Spots) {
        const std::uint32_t first = marks.VertexCount();
        // Adds an inner and an outer vertex per segment, at 2.22 and 2.38 units from the spot's
        // center, so the line runs along the circle's true radius.
        for (std::uint32_t segment = 0; segment < Segments; ++segment)
            for (const float width : {-0.08f, 0.08f})
                marks.AddVertex(
                    Ground::ToWorld(
                        spot + Plane::OfAngle(Tau * static_cast<float>(segment) / Segments) * (Radius + width),
                        MarkHeight),
                    Up, Mark);
        for (std::uint32_t segment = 0; segment < Segments; ++segment) {
            // Even offsets are inner vertices and odd ones outer. The remainder closes the ring:
            // segment 63 starts at offset 126 and connects to offset 0.
            const std::uint32_t here = first + segment * 2, after = first + (segment + 1) % Segments * 2;
            marks.AddQuad(here, after, after + 1, here + 1);
        }
        AddEmblem(marks, spot);
    }
    MeshRenderer& inlay = ShowProps("SpotMarks", marks);
    inlay.CastsShadows = false;
    // Give the crown inlay a plain tint: metal that lies flat on the ground would reflect only the sky.
    inlay.Overrides.Set(TintId, Bronze);
}

void HillLook::BuildZone() {
    // The parts below are placed relative to this object, whose origin is the center of the
    // circle.
    zone = SceneObject::Create("Hill", &Object());

    MeshBuilder3D ring;
    const auto around = [](int step, int steps, float height) {
        return Ground::ToWorld(Plane::OfAngle(Tau * static_cast<float>(step) / static_cast<float>(steps)) * Radius,
                               height);
    };
    // Step 72 is a full turn and lands on step 0 again, which closes the ring.
    for (int part = 0; part < 72; ++part)
        ring.AddTube(around(part, 72, 0.06f), around(part + 1, 72, 0.06f), 0.11f, 0.11f, 8, Brass, false);
    // One stud every 30 degrees. Its height is the ring's 0.06 plus the tube's 0.11, so it sits on
    // top of the brass.
    for (int stud = 0; stud < 12; ++stud)
        ring.AddSphere(around(stud, 12, 0.17f), {0.13f, 0.11f, 0.13f}, Euler(0, 0, 0), 5, 8, Stud);
    ringLook = Keep(RenderKit::CreateMaterial(RenderKit::CosmeticShader(), "Quorbel_HillRing"));
    RenderKit::CreateLitObject("Ring", zone.Get(), ringLook, Keep(ring.ToMesh("HillRing", true)), true);

    glowLook = Keep(RenderKit::CreateUnlit(Ref<Texture>(ProceduralTextures::SoftDisc()), Free));
    glow = RenderKit::CreateGroundQuad("Glow", zone.Get(), glowLook, GlowOrder).Object();
    glow->SetPosition({0, 0.02f, 0});

    constexpr std::uint32_t Sides = 28;
    MeshBuilder3D cone;
    // Runs one step past the last side, so that the final pair of vertices repeats the first place
    // and the quads below need no wraparound. The beam narrows upward and fades from an alpha of
    // 0.3 at its foot to 0 at 6 units.
    for (std::uint32_t side = 0; side <= Sides; ++side) {
        const Vec3 way = Ground::Dir(Plane::OfAngle(Tau * static_cast<float>(side) / Sides));
        cone.AddVertex(way * 0.98f * Radius, way, Color::White.WithAlpha(0.3f));
        cone.AddVertex(way * 0.82f * Radius + Up * 6.0f, way, Color::White.WithAlpha(0));
    }
    for (std::uint32_t side = 0; side < Sides; ++side) cone.AddQuad(side * 2, side * 2 + 1, side * 2 + 3, side * 2 + 2);
    beamLook = Keep(RenderKit::CreateMaterial(RenderKit::BeamShader(), "Quorbel_HillBeam"));
    beam = RenderKit::CreateMeshObject("Beam", zone.Get(), beamLook, BeamOrder, Keep(cone.ToMesh("HillBeam", true)))
               .Object();

    Material& gold = Keep(RenderKit::CreateBodyMaterial());
    NorbleStyle::CrownGold().ApplyTo(gold);
    Material& ruby = Keep(RenderKit::CreateBodyMaterial());
    NorbleStyle::Ruby().ApplyTo(ruby);
    MeshRenderer& jewel =
        RenderKit::CreateMeshObject("Crown", zone.Get(), gold, SortOrder::Crown, Keep(CrownDisplay::BuildMesh()));
    jewel.SetLook(ruby, 1); // the crown casts no shadow, which would look like a stain beside the ring
    crown = jewel.Object();
    crown->SetScale(1.5f);
}

void HillLook::BuildNextSpot() {
    // Sixteen dashes, one every 22.5 degrees, each 13 degrees long with a gap of 9.5.
    MeshBuilder arcs;
    for (int arc = 0; arc < 16; ++arc)
        arcs.AddArc(Vec2(0.0f), Radius, 0.16f, 22.5f * static_cast<float>(arc), 22.5f * static_cast<float>(arc) + 13,
                    Color::White, 4, true);
    nextLook = Keep(RenderKit::CreateUnlit(Free));
    next =
        RenderKit::CreateMeshObject("NextSpot", &Object(), nextLook, SortOrder::Marker, Keep(arcs.ToMesh("HillNext")))
            .Object();
}

Color HillLook::ZoneColor(float clock) const {
    if (game.Contested()) {
        // The beat swings between 0 and 1 about 2.5 times per second, which makes the color flash
        // between red and white.
        const float beat = Clamp01(std::sin(16 * clock) * 0.5f + 0.5f);
        return {1, 0.35f + 0.65f * beat, 0.4f + 0.6f * beat};
    }
    const NorbleBody* owner = game.Owner();
    // An owner without a visual gets the same color as a free circle.
    return owner && owner->Visual ? Lerp(owner->Visual->Style().AccentColor, Color::White, 0.25f) : Free;
}

void HillLook::LateUpdate() {
    const auto clock = static_cast<float>(Clock::Time());
    const HillZone& hill = game.Zone();
    const Color color = ZoneColor(clock);
    // The height is above 0 during a hop, so ring, glow, beam and crown leap together.
    zone->SetPosition(Ground::ToWorld(hill.Center(), hill.Height()));
    // The alpha breathes between 0.35 and 0.5.
    glowLook->Set(Material::ColorId, color.WithAlpha((0.85f + 0.15f * std::sin(3 * clock)) * 0.5f));
    beamLook->Set(Material::ColorId,
                  Color(1.15f * color.R, 1.05f * color.G, 0.9f * color.B, game.Owner() ? 0.85f : 0.55f));
    // Takes only about a third of the owner's color, so that the ring still looks like brass.
    ringLook->Set(TintId, Lerp(Color::White, color, 0.35f).WithAlpha(1));
    beam->SetRotation(Euler(0, 20 * clock, 0));
    glow->SetScale(Vec3(Radius * 2.6f * (1 + 0.04f * std::sin(5 * clock))));
    // Hide the crown above the circle once there is a winner, who wears one instead.
    crown->SetActive(!game.Round() || !game.Round()->Winner());
    // Positions and angles are computed from the clock instead of being added up, so the motion
    // doesn't depend on the frame rate.
    crown->SetPosition({0, 3.4f + 0.18f * std::sin(2 * clock), 0});
    crown->SetRotation(Euler(0, 60 * clock, 6 * std::sin(1.3f * clock)));

    next->SetActive(hill.Announced);
    next->SetPosition(Ground::ToWorld(hill.NextCenter(), 0.03f));
    // The right factor applies first: the marker turns in its own plane and is then laid on the
    // ground.
    next->SetRotation(Ground::Flat() * Euler(0, 0, 30 * clock));
    // The alpha blinks between 0.35 and 0.95, almost twice per second.
    nextLook->Set(Material::ColorId, Color(1, 0.9f, 0.4f, 0.35f + 0.6f * (0.5f + 0.5f * std::sin(12 * clock))));
}
