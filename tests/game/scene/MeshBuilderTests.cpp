/*
 * Checks the geometry that the flat and the solid mesh builders produce: signed areas, soft edges,
 * memory use, winding, normals and the data of copied models. Flat shapes are judged by summing
 * their triangles, so a missing, doubled or flipped triangle shows up as a wrong area. Solids are
 * turned into a mesh first and then examined triangle by triangle.
 */
#include "engine/base/HeapCounter.h"
#include "engine/render/Mesh.h"
#include "game/scene/MeshBuilder.h"
#include "game/scene/MeshBuilder3D.h"

#include <gtest/gtest.h>

namespace {
// The area of all triangles. Those that face the wrong way count as negative.
float Area(const MeshBuilder& shape) {
    // Half the z of the cross product is the signed area of a triangle. The corners (0,0), (1,0),
    // (0,1) give +0.5, and the same corners in reverse order give -0.5.
    float area = 0;
    for (std::size_t corner = 0; corner < shape.Triangles.size(); corner += 3) {
        // Triangles holds indices into Vertices, three in a row for each triangle.
        const Vec3 a = shape.Vertices[shape.Triangles[corner]], b = shape.Vertices[shape.Triangles[corner + 1]],
                   c = shape.Vertices[shape.Triangles[corner + 2]];
        area += glm::cross(b - a, c - a).z * 0.5f;
    }
    return area;
}

constexpr Color Red(1, 0, 0), Faint(1, 1, 1, 0.5f);
} // namespace

TEST(FlatShapes, HaveTheAreaOfTheirShape) {
    // The expected areas follow from the arguments. The disc has radii 2 and 1, so its area is 2 *
    // Pi. Two corners are raised to three, which gives the triangle inside a unit circle, 1.299.
    // The arc is 0.5 wide and centred on radius 2, so a quarter of it covers (2.25² - 1.75²) * Pi
    // / 4 = Pi / 2, negative because it runs backwards. The line is 5 long and 0.2 wide. The quad
    // takes half sizes, so {0.5, 1} covers 1 by 2.
    struct {
        const char* Name;
        void (*Add)(MeshBuilder&);
        float Area;
    } const shapes[] = {
        {"disc", [](MeshBuilder& to) { to.AddDisk({3, 1}, {2, 1}, Red, Red, 64, 0, 0.7f); }, 2 * Pi},
        {"disc of too few corners", [](MeshBuilder& to) { to.AddDisk({0, 0}, Vec2(1), Red, Red, 2, 0); }, 1.299f},
        {"ring", [](MeshBuilder& to) { to.AddRing({0, 0}, 1, 2, Red, Red, 64, 0); }, 3 * Pi},
        {"quarter of a slice", [](MeshBuilder& to) { to.AddSector({0, 0}, 2, 0, 90, Red, 32); }, Pi},
        {"arc that runs back", [](MeshBuilder& to) { to.AddArc({0, 0}, 2, 0.5f, 90, 0, Red, 64, false); }, -Pi / 2},
        {"line", [](MeshBuilder& to) { to.AddLine({0, 0}, {3, 4}, 0.2f, Red); }, 1},
        {"line without length", [](MeshBuilder& to) { to.AddLine({1, 1}, {1, 1.000005f}, 1, Red); }, 0},
        {"quad", [](MeshBuilder& to) { to.AddQuad({5, 5}, {0.5f, 1}, Red); }, 2},
    };
    for (const auto& shape : shapes) {
        MeshBuilder builder;
        shape.Add(builder);
        // Shapes with straight edges are a little smaller than the round ones they stand for: the
        // ring with 64 corners has about 9.410 instead of 9.425. The tolerance has to allow for
        // that. A result that is not a number, as a line without length could give, fails too.
        EXPECT_NEAR(Area(builder), shape.Area, 0.02f) << shape.Name;
    }
}

TEST(FlatShapes, FadeOutInTheirOwnColor) {
    MeshBuilder builder;
    builder.AddDisk({0, 0}, Vec2(1), Red, Faint, 16, 0.1f);
    builder.AddRing({0, 0}, 0.01f, 1, Red, Faint, 16, 0.02f); // its inner soft edge would reach past the middle
    for (std::size_t corner = 0; corner < builder.Vertices.size(); ++corner) {
        const float radius = glm::length(builder.Vertices[corner]);
        // Corners up to radius 1 belong to the shape itself. The margin of 0.001 keeps rounding
        // from counting them as part of the soft edge, which ends at 1.1 for the disc and 1.02 for
        // the ring.
        if (radius < 1.001f) continue;
        EXPECT_EQ(builder.Colors[corner], Faint.WithAlpha(0));
    }
    // With 16 corners, the true sum is about 0.18 below that of perfect circles, hence the wide
    // tolerance. An inner edge at 0.01 - 0.02, beyond the middle, must not add flipped or
    // overlapping triangles.
    EXPECT_NEAR(Area(builder), Pi * (1.1f * 1.1f + 1.02f * 1.02f), 0.25f);
}

TEST(FlatShapes, TakeNoMemoryWhenRedrawnEveryFrame) {
    MeshBuilder builder;
    Mesh mesh("Ring");
    const auto draw = [&](float radius) {
        builder.Clear();
        builder.AddRing({0, 0}, radius, radius + 1, Red, Red, 48, 0.05f);
        builder.ApplyTo(mesh);
    };
    // The first drawing may allocate, as the buffers still have to grow. The second has the same
    // number of corners and only another radius, so it must fit into the memory already there.
    draw(1);
    const std::int64_t before = HeapCounter::Total();
    draw(2);
    EXPECT_EQ(HeapCounter::Total(), before);
    // Shows that the second drawing really reached the mesh: 2 + 1 for the outer radius and 0.05
    // for the soft edge.
    EXPECT_NEAR(mesh.LocalBounds().Extents.x, 3.05f, 0.001f);
}

TEST(Solids, FaceOutward) {
    // The shapes are turned, stretched or roughened so that errors in a single direction cannot
    // hide. The upright tube runs straight down, where a side direction found by a cross product
    // with the up axis would vanish.
    struct {
        const char* Name;
        void (*Add)(MeshBuilder3D&);
    } const solids[] = {
        {"ball",
         [](MeshBuilder3D& to) { to.AddSphere({0, 0, 0}, {1, 2, 0.5f}, Euler(20, 30, 40), 8, 12, Red, 0.05f, 3); }},
        {"box", [](MeshBuilder3D& to) { to.AddBox({1, 1, 1}, {1, 2, 3}, Euler(10, 50, 80), Red, Faint); }},
        {"tube", [](MeshBuilder3D& to) { to.AddTube({0, 0, 0}, {1, 2, 3}, 0.5f, 0.2f, 9, Red, true); }},
        {"upright tube", [](MeshBuilder3D& to) { to.AddTube({0, 3, 0}, {0, 1, 0}, 0.2f, 0.2f, 9, Red, true); }},
        {"cylinder", [](MeshBuilder3D& to) { to.AddCylinder({0, 0, 0}, 1, 2, 8, Red, Faint); }},
        {"leaf", [](MeshBuilder3D& to) { to.AddEllipse({0, 0, 0}, {1, 0.3f, 0}, {0, 0, 1}, Red, Faint, 7, 1); }},
    };
    for (const auto& solid : solids) {
        MeshBuilder3D builder;
        solid.Add(builder);
        const auto mesh = builder.ToMesh(solid.Name, true);
        const std::vector<std::uint32_t>& triangles = mesh->Triangles();
        // An empty mesh would pass the loop below without a single check.
        ASSERT_FALSE(triangles.empty()) << solid.Name;
        for (std::size_t corner = 0; corner < triangles.size(); corner += 3) {
            const Vec3 a = mesh->Positions()[triangles[corner]], b = mesh->Positions()[triangles[corner + 1]],
                       c = mesh->Positions()[triangles[corner + 2]], face = glm::cross(b - a, c - a);
            if (glm::length(face) < 1e-4f) continue; // triangles at the poles of a ball have no area
            // The winding decides which side is drawn and the normal how it is lit, so both must
            // point the same way. The cross product need not be normalized, because only the sign
            // counts.
            EXPECT_GT(glm::dot(face, mesh->Normals()[triangles[corner]]), 0) << solid.Name;
        }
    }
}

TEST(Solids, RoughBallsAreClosedAndAlwaysTheSame) {
    MeshBuilder3D one, other, smooth;
    // The last two arguments are the roughness and its seed. Equal seeds must give exactly equal
    // corners, and the smooth ball shows that the roughness has an effect at all.
    one.AddSphere(Vec3(0.0f), Vec3(1.0f), Euler(0, 0, 0), 4, 9, Red, 0.2f, 7);
    other.AddSphere(Vec3(0.0f), Vec3(1.0f), Euler(0, 0, 0), 4, 9, Red, 0.2f, 7);
    smooth.AddSphere(Vec3(0.0f), Vec3(1.0f), Euler(0, 0, 0), 4, 9, Red);
    EXPECT_EQ(one.Vertices, other.Vertices);
    EXPECT_NE(one.Vertices, smooth.Vertices);
    // Four rings make five rows of corners, and nine segments make ten corners in each row,
    // because the last repeats the first. Both must be moved by the same roughness, or a gap would
    // open along the seam.
    for (std::size_t row = 0; row <= 4; ++row)
        EXPECT_LT(glm::distance(one.Vertices[row * 10], one.Vertices[row * 10 + 9]), 1e-5f) << "row " << row;
}

TEST(Solids, CopiesOfModelsAreTurnedTintedAndSwayAtTheTop) {
    Mesh reed("Reed");
    reed.SetPositions(std::array{Vec3(0, 0, 0), Vec3(0, 1, 0), Vec3(0.1f, 0, 0)});
    reed.SetNormals(std::array{Forward, Forward, Forward});
    reed.SetTriangles(std::array{0u, 1u, 2u});
    reed.RecalculateBounds();
    MeshBuilder3D builder;
    // This single corner belongs to no triangle. It leaves the first submesh empty and takes index
    // 0, so the indices 0, 1, 2 of the reed must become 1, 2, 3.
    builder.AddVertex(Vec3(0.0f), Up, Red);
    builder.SetSubmesh(1);
    // A quarter turn about the vertical axis takes Forward to Right, which the normals are checked
    // against.
    const Mat4 turned = glm::mat4_cast(Euler(0, 90, 0));
    builder.AppendMesh(reed, turned, {0.5f, 0.5f, 0.5f, 0.3f}, 0.4f);
    const auto mesh = builder.ToMesh("Reeds", true);
    ASSERT_EQ(mesh->SubmeshCount(), 2); // the first submesh is empty, but stays
    EXPECT_EQ(mesh->Triangles(1), (std::vector<std::uint32_t>{1, 2, 3}));
    EXPECT_LT(glm::distance(mesh->Normals()[1], Right), 1e-5f);
    // The alpha, which selects the kind of surface, is not tinted.
    EXPECT_EQ(mesh->Colors()[1], Color(0.5f, 0.5f, 0.5f));
    // The sway grows with height: 0 at the foot of the reed, where y is 0, and the full 0.4 at its
    // tip, where y is 1.
    EXPECT_FLOAT_EQ(mesh->Uvs()[1].x, 0);
    EXPECT_FLOAT_EQ(mesh->Uvs()[2].x, 0.4f);
}
