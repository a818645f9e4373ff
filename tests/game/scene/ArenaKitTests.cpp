/*
 * Checks the geometry of the islands and the model library that dresses them. Outlines are
 * measured and cut into pieces, then turned into slabs, fences, stones and plants, whose vertex
 * counts and positions are compared with numbers worked out by hand. The dressing is tried both
 * without model files and with the built resources. Further tests read a small model text and
 * check how many random numbers a pick uses.
 */
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/base/Statics.h"
#include "engine/render/Mesh.h"
#include "engine/store/Resources.h"
#include "game/scene/ArenaKit.h"
#include "game/scene/ArtLibrary.h"
#include "game/scene/MeshBuilder3D.h"
#include "tests/support/TemporaryFolder.h"

#include "tests/support/BuiltResources.h"
#include <gtest/gtest.h>

namespace {
// Sides of length 2, starting at (1, -1) and going up the side x = 1 first. The expected distances
// and normals below depend on this order.
const ArenaKit::Outline Square{{1, -1}, {1, 1}, {-1, 1}, {-1, -1}};

struct Dressing : testing::Test {
    // The resource folder and other static state outlive a test, so they are reset here before the
    // next one. ArtShelf is the same fixture under a second suite name.
    ~Dressing() override { Statics::ResetAll(); }
};
using ArtShelf = Dressing;
} // namespace

TEST(IslandOutline, IsMeasuredFromItsFirstCorner) {
    // 2 / 0.6 is 3.3, so each side gets 4 pieces of 0.5, which makes 16 corners. With a limit of 5
    // the sides stay whole.
    EXPECT_EQ(ArenaKit::Subdivide(Square, 0.6f).size(), 16u);
    EXPECT_EQ(ArenaKit::Subdivide(Square, 5), Square);
    EXPECT_FLOAT_EQ(ArenaKit::Perimeter(Square), 8);
    // Distance 3 goes 2 up the first side and 1 along the second, to (0, 1). 9 runs into a second
    // round and equals 1. -1 stays at the start, and 99 ends at the first corner with the last
    // side's normal, although 99 - 12 * 8 = 3 would be (0, 1).
    const struct {
        float Distance;
        Vec2 Place, Normal;
    } walks[] = {
        {1, {1, 0}, {1, 0}}, {3, {0, 1}, {0, 1}}, {9, {1, 0}, {1, 0}}, {-1, {1, -1}, {1, 0}}, {99, {1, -1}, {0, -1}}};
    for (const auto& walk : walks) {
        const auto [place, normal] = ArenaKit::PointAt(Square, walk.Distance);
        EXPECT_LT(glm::distance(place, walk.Place), 1e-5f) << walk.Distance;
        EXPECT_LT(glm::distance(normal, walk.Normal), 1e-5f) << walk.Distance;
    }
    // The first corner lies between normals (1, 0) and (0, -1), so its own normal is halfway
    // between them.
    EXPECT_LT(glm::distance(ArenaKit::VertexNormal(Square, 0), Vec2(std::sqrt(0.5f), -std::sqrt(0.5f))), 1e-5f);
}

TEST(IslandSlab, HasItsEdgeOnTheOutlineAndAWallBelow) {
    const ArenaKit::Outline edge = ArenaKit::Subdivide(ArenaKit::RoundedRect({2, 0}, {6, 4}, 1.5f, 10), 0.6f);
    const auto slab = ArenaKit::Slab("Slab", edge, 0.08f, ArenaKit::WallBottom, {2, 0}, Vec2(0.25f), 5);
    ASSERT_EQ(slab->SubmeshCount(), 2);
    // Part 0 is the top with 5 triangles for each outline corner, part 1 the wall with 8. The 3 is
    // for the indices of a triangle.
    EXPECT_EQ(slab->Triangles(0).size(), edge.size() * 5 * 3);
    EXPECT_EQ(slab->Triangles(1).size(), edge.size() * 8 * 3);
    EXPECT_FLOAT_EQ(slab->LocalBounds().Max().y, 0);
    EXPECT_FLOAT_EQ(slab->LocalBounds().Min().y, ArenaKit::WallBottom);
    EXPECT_NEAR(slab->LocalBounds().Center.x, 2, 0.07f);
    for (int part = 0; part < 2; ++part) {
        const std::vector<std::uint32_t>& triangles = slab->Triangles(part);
        for (std::size_t corner = 0; corner < triangles.size(); corner += 3) {
            const Vec3 a = slab->Positions()[triangles[corner]], b = slab->Positions()[triangles[corner + 1]],
                       c = slab->Positions()[triangles[corner + 2]];
            // The corners must run so that the cross product points to the same side as the stored
            // normal. A triangle without area gives 0 and fails too.
            ASSERT_GT(glm::dot(glm::cross(b - a, c - a), slab->Normals()[triangles[corner]]), 0) << part;
        }
    }
}

TEST_F(Dressing, WorksWithoutModels) {
    const TemporaryFolder empty;
    Resources::SetFolder(empty.Path());
    Log::Recorder log;
    const ArenaKit::Outline edge = ArenaKit::Circle({0, 0}, 5, 64);
    MeshBuilder3D rocks, bushes, again;
    ArenaKit::ShoreRocks(rocks, edge, 10, 1, 3);
    ArenaKit::EdgeFoliage(bushes, edge, 1.25f, 1, 1, 43);
    // Same seed as the line above but 0, 0 instead of 1, 1. Without models these two values must
    // make no difference.
    ArenaKit::EdgeFoliage(again, edge, 1.25f, 0, 0, 43);
    EXPECT_EQ(rocks.VertexCount(), 0u);
    // The outline is about 31.4 long, and 31.4 / 1.25 gives 25 places, with 50 vertices for a
    // bush.
    EXPECT_EQ(bushes.VertexCount(), 25u * 50u); // one bush at every place, and nothing else
    EXPECT_EQ(bushes.Vertices, again.Vertices);
    EXPECT_EQ(log.Count("ArtLibrary"), 1); // the missing file is reported once
}

TEST_F(Dressing, LiesAroundTheIsland) {
    Resources::SetFolder(BuiltResources);
    const ArenaKit::Outline edge = ArenaKit::Circle({0, 0}, 5, 64);
    // Measures the distance from the island's middle, where the edge is at 5. An empty builder
    // fails first, as the loop would otherwise pass without checking a point.
    const auto expectBetween = [](const MeshBuilder3D& builder, float nearest, float farthest, float highest) {
        ASSERT_GT(builder.VertexCount(), 0u);
        for (const Vec3& point : builder.Vertices) {
            const float radius = glm::length(Vec2(point.x, point.z));
            ASSERT_GT(radius, nearest);
            ASSERT_LT(radius, farthest);
            ASSERT_LT(point.y, highest);
        }
    };
    MeshBuilder3D stones, foliage, rocks;
    ArenaKit::RimStones(stones, edge, 0.95f, 42);
    expectBetween(stones, 4.6f, 5.7f, 0.0f); // the stones are no higher than the floor
    ArenaKit::EdgeFoliage(foliage, edge, 1.25f, 0.75f, 0.25f, 43);
    expectBetween(foliage, 3.8f, 6.3f, 0.95f);
    ArenaKit::ShoreRocks(rocks, edge, 10, 1.1f, 44);
    expectBetween(rocks, 5.0f, 8.0f, 0.5f);
}

TEST(IslandFence, HasAPostAtBothEndsAndTwoRopesBetween) {
    const std::vector<Vec2> path{{0, 0}, {3.2f, 0}};
    MeshBuilder3D fence;
    ArenaKit::Fence(fence, path, false, 1.6f, 1, 1);
    constexpr std::uint32_t Tube7 = 16, Ball = 4 * 8, Tube5 = 12;
    // A length of 3.2 in steps of 1.6 gives 2 sections and 3 posts. The posts have 3 * (16 + 32) =
    // 144 vertices and the ropes 2 * 2 * 2 * 12 = 96, together 240.
    EXPECT_EQ(fence.VertexCount(), 3 * (Tube7 + Ball) + 2 * 2 * 2 * Tube5);
}

TEST_F(ArtShelf, ReadsModelsAndSkipsBrokenOnes) {
    Log::Recorder log;
    // Corner numbers count through the whole text, so ArenaRim can use the corners listed under
    // Rocks_Flat. The first line ends with \r\n and the others with \n, and both must be read.
    const auto art = ArtLibrary::Read("# made by hand\r\n"
                                      "o Rocks_Flat\nv 0 0 0 1 0.5 0\nv 1 0 0\nv 1 0 2\nv 0 0 2\nvn 0 1 0\nvt 0 1\n"
                                      "f 1/1/1 2/1/1 3/1/1 4/1/1\nf 1 2 99\n"
                                      "o Rocks_Nothing\n"
                                      "o ArenaRim\nf 1 2 3\n"
                                      "o Teapot\nf 1 2 3\n");
    // Rocks_Nothing has no faces and is left out.
    ASSERT_EQ(art->Rocks.size(), 1u);
    const Mesh& rock = *art->Rocks[0];
    EXPECT_EQ(rock.Name(), "Flat");
    // The face with four corners becomes two triangles, so 6 indices. The face that names corner
    // 99 adds none.
    EXPECT_EQ(rock.Triangles().size(), 6u);
    EXPECT_EQ(rock.Colors()[0], Color(1, 0.5f, 0));
    EXPECT_EQ(rock.Positions()[2], Vec3(1, 0, -2)); // the z axis of the file points toward the viewer
    EXPECT_TRUE(ArtLibrary::IsUsable(art->ArenaRim.get()));
    EXPECT_EQ(log.Count("Rocks_Flat refers to corners"), 1);
    EXPECT_EQ(log.Count("Teapot"), 1);
}

TEST_F(ArtShelf, PicksWithTheCallersRandomNumbers) {
    ArtLibrary::Models models;
    // A mesh without triangles cannot be used, so picking it gives null, but the draw has already
    // taken place.
    models.push_back(std::make_unique<Mesh>("Empty"));
    SeededRandom chance(5), same(5);
    EXPECT_EQ(ArtLibrary::Pick(models, chance), nullptr);
    // Lets the second generator catch up with the number that Pick used, so that both continue in
    // step.
    same.Next();
    EXPECT_EQ(chance.Next(), same.Next()); // picking used one random number
    EXPECT_EQ(ArtLibrary::Pick({}, chance), nullptr);
    EXPECT_EQ(chance.Next(), same.Next()); // picking from an empty list used none
}
