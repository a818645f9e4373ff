/*
 * Scatters stones, bushes and flowers along the edge of a ring into a mesh that the caller
 * supplies. AddFoliage chooses between clumps of art models and simpler ones made of spheres and
 * ellipses, and spreads them around the ring. One seeded source of chance is handed through all
 * clumps of a ring, so adding, removing or moving a draw changes the look of everything that comes
 * after it.
 */
#include "game/minigames/sumo/SumoArenaPlants.h"

#include "engine/render/Mesh.h"
#include "game/scene/ArenaKit.h"
#include "game/scene/ArtLibrary.h"
#include "game/scene/MeshBuilder3D.h"
#include "game/scene/Scatter.h"

#include <cmath>

namespace {
constexpr int RimBlocks = 40, ModelledClumps = 30, PlainClumps = 34;

// Takes a share of a full circle: 0.25 points along the z axis.
Vec3 Outward(float turns) { return {std::cos(turns * Tau), 0, std::sin(turns * Tau)}; }

void AddModelledClump(MeshBuilder3D& builder, const ArtLibrary& art, float turns, float radius, Chance& draw) {
    // The second vector is the first one turned by a quarter, so it runs along the edge.
    const Vec3 outward = Outward(turns), along(-outward.z, 0, outward.x);
    const Vec3 place = outward * (radius - 0.05f + 0.3f * draw()) + Up * 0.05f;
    if (draw.Happens(0.8f))
        if (const Mesh* moss = ArtLibrary::Pick(art.Moss, draw.Source)) {
            const float size = 0.85f + 0.6f * draw();
            builder.AppendMesh(*moss, Placed(place, Euler(0, draw() * 360, 0), size * Vec3(1, 0.9f, 1)), Color::White,
                               0.12f);
        }
    if (draw.Happens(0.8f))
        for (int rest = draw.Source.Next(3) + 1; rest > 0; --rest) {
            const Mesh* flower = ArtLibrary::Pick(art.Flowers, draw.Source);
            // A missing model costs one flower, not the rest of the clump.
            if (!flower) continue;
            const Vec3 aside = along * draw.Spread(0.42f) + outward * draw.Spread(0.14f);
            // The angles are drawn one by one before the call, because C++ leaves the order open
            // in which arguments are evaluated. Drawn inside the call, they could come out
            // differently with another compiler.
            const float leanX = draw.Spread(8), turn = draw() * 360, leanZ = draw.Spread(8);
            builder.AppendMesh(*flower, Placed(place + aside, Euler(leanX, turn, leanZ), Vec3(1.35f + 0.5f * draw())),
                               Color::White, 0.5f);
        }
    if (draw.Happens(0.28f))
        if (const Mesh* rock = ArtLibrary::Pick(art.Rocks, draw.Source)) {
            const Vec3 beside = outward * (radius + 0.3f + 0.15f * draw()) + along * 0.5f - Up * 0.08f;
            const float turn = draw() * 360;
            builder.AppendMesh(*rock, Placed(beside, Euler(0, turn, 0), Vec3(0.8f + 0.5f * draw())),
                               {0.86f, 0.85f, 0.84f}, 0);
        }
}

// A flower on top of a bush: petals around a yellow centre.
void AddFlower(MeshBuilder3D& builder, Vec3 head, float size, Chance& draw) {
    static constexpr Color Petals[] = {{1, 0.55f, 0.75f}, {1, 0.72f, 0.85f}, {1, 0.97f, 0.95f}, {0.98f, 0.6f, 0.9f}};
    const Color petal = Petals[draw.Source.Next(std::size(Petals))];
    // Turns the whole flower at random. The five petals then follow at steps of a fifth of a
    // circle.
    const float first = draw();
    for (int leaf = 0; leaf < 5; ++leaf) {
        const Vec3 way = Outward(first + static_cast<float>(leaf) / 5), side(-way.z, 0, way.x);
        builder.AddEllipse(head + way * size * 0.75f, (way + Up * 0.35f) * size * 0.6f, side * size * 0.45f,
                           Lerp(petal, Color::White, 0.35f), petal, 7, 0.6f);
    }
    // The vertex count before the sphere is added is the index of its first vertex, which SetSway
    // needs below.
    const std::uint32_t button = builder.VertexCount();
    builder.AddSphere(head + Up * size * 0.1f, size * Vec3(0.32f, 0.22f, 0.32f), Euler(0, 0, 0), 3, 6,
                      {1, 0.82f, 0.25f});
    builder.SetSway(button, 0.6f);
}

void AddPlainClump(MeshBuilder3D& builder, float turns, float radius, float size, Chance& draw) {
    const Vec3 outward = Outward(turns), along(-outward.z, 0, outward.x);
    Vec3 place = outward * (radius - 0.1f + 0.2f * draw());
    if (draw.Happens(0.4f)) place.y -= 0.05f + 0.12f * draw();
    // A single tone moves all three colour channels together, so bushes vary from dark to light
    // but stay green.
    const float bulk = (0.75f + 0.55f * draw()) * size, tone = draw();
    const Color green(0.24f + 0.18f * tone, 0.46f + 0.20f * tone, 0.16f + 0.08f * tone);
    const std::uint32_t bush = builder.VertexCount();
    const Vec3 shape(0.36f, 0.15f, 0.26f);
    builder.AddSphere(place, shape * bulk, LookRotation(along), 4, 9, green, 0.18f, draw.Source.Next());
    if (draw.Happens(0.7f))
        builder.AddSphere(place + along * draw.Spread(0.3f * bulk) + outward * 0.08f * bulk, shape * bulk * 0.7f,
                          LookRotation(along), 4, 8, {green.R * 1.08f, green.G * 1.08f, green.B * 1.08f}, 0.2f,
                          draw.Source.Next());
    builder.SetSway(bush, 0.15f);

    // Next stays below its argument, so a bush gets 3 to 6 leaves.
    for (int rest = 3 + draw.Source.Next(4); rest > 0; --rest) {
        const Vec3 way = Outward(draw()), side(-way.z, 0, way.x);
        const float shade = draw(), length = (0.16f + 0.1f * draw()) * bulk;
        const Color leaf(0.3f + 0.25f * shade, 0.58f + 0.22f * shade, 0.2f + 0.1f * shade);
        const auto scaled = [&](float by) { return Color(leaf.R * by, leaf.G * by, leaf.B * by); };
        builder.AddEllipse(place + way * 0.24f * bulk + Up * 0.13f * bulk, (way + Up * 0.4f) * length,
                           side * length * 0.45f, scaled(1.1f), scaled(0.85f), 7, 1);
    }
    // The size also lowers the chance of flowers: 0.6 on the outermost ring, but 0.6 * 0.55 = 0.33
    // on the smaller bushes further in.
    if (!draw.Happens(0.6f * size)) return;
    for (int rest = 1 + draw.Source.Next(3); rest > 0; --rest) {
        // Heads are placed in proportion to the bush's bulk, so they stay close to it whatever its
        // size.
        const Vec3 head = place + along * draw.Spread(0.35f) * bulk + outward * draw.Spread(0.2f) * bulk
                          + Up * (0.16f + 0.06f * draw()) * bulk;
        AddFlower(builder, head, (0.1f + 0.04f * draw()) * size, draw);
    }
}
} // namespace

void SumoArenaPlants::AddRimBlocks(MeshBuilder3D& builder, float radius) {
    const ArenaKit::Outline edge = ArenaKit::Circle(Vec2(0.0f), radius, 128);
    // The spacing is the circumference divided by the number of blocks. For a radius of 7.5 that
    // is about 47.1 / 40 = 1.18 units.
    ArenaKit::RimStones(builder, edge, Tau * radius / RimBlocks, 1000);
}

void SumoArenaPlants::AddFoliage(MeshBuilder3D& builder, int ring, float radius) {
    constexpr int LastPlanted = 3;
    const ArtLibrary* art = ArtLibrary::Instance();
    // Moss and flowers must both be there. With only one of them, the plain plants are used.
    const bool isModelled = art && !art->Moss.empty() && !art->Flowers.empty();
    // Each ring has its own seed, such as 1154 for ring 2, so changes to one ring's plants leave
    // the others as they are.
    Chance draw(ring * 77 + 1000);
    // Each clump has a slot of 1/30 of the circle. The random shift is scaled to 0.7 of a slot,
    // which keeps neighbours in order and apart.
    if (isModelled && ring == 0)
        for (int clump = 0; clump < ModelledClumps; ++clump)
            AddModelledClump(builder, *art, (static_cast<float>(clump) + 0.7f * draw()) / ModelledClumps, radius, draw);
    if (isModelled || ring > LastPlanted) return;
    // Rings 1, 2 and 3 get 4, 3 and 2 clumps.
    const int clumps = ring == 0 ? PlainClumps : 5 - ring;
    for (int clump = 0; clump < clumps; ++clump) {
        const float turns = (static_cast<float>(clump) + 0.7f * draw()) / static_cast<float>(clumps);
        AddPlainClump(builder, turns, radius, ring == 0 ? 1 : 0.55f, draw);
    }
}
