/*
 * Drives the simulated jelly without drawing it and checks its outline, height and normals. Tests
 * settle a body, push it through motion, pokes or squashes, advance it in fixed frames, and then
 * read its surface. The last test builds the body's template from a small model made by hand, to
 * show which properties of a model must not matter.
 */
#include "engine/base/Statics.h"
#include "engine/render/Mesh.h"
#include "game/look/JellyBody.h"

#include <gtest/gtest.h>

namespace {
constexpr float Frame = 1 / 60.0f;

struct Jelly : testing::Test {
    ~Jelly() override { Statics::ResetAll(); }

    // Simulates this many frames of a body with this motion.
    void Run(const JellyBody::Motion& motion, int frames) {
        // The frame count is a copy and serves as the counter. The clock belongs to the fixture,
        // so time runs on over several calls within a test.
        for (; frames > 0; --frames) body.Simulate(motion, 1, clock += Frame, 0, Frame);
        // The shape is taken once, after the last step, so the checks see the final state and not
        // one in between.
        body.TakeShape();
    }
    // Distance of the outline at its lowest latitude. Azimuth 0 looks along positive x, so
    // Reach(Pi) measures the side behind a body that moves that way.
    float Reach(float azimuth) const { return glm::length(body.SurfacePoint(azimuth, 0)); }

    JellyBody body;
    float clock = 0;
};
} // namespace

TEST_F(Jelly, StretchesAlongItsMotionAndRecovers) {
    body.Settle(1, Vec2(0.0f));
    const float rest = Reach(0), height = body.Height();
    // One second of steady motion, followed further down by three seconds of rest for the
    // recovery.
    Run({.Velocity = {10, 0}}, 60);
    EXPECT_GT(Reach(0), rest * 1.3f); // the jelly is stretched forward
    EXPECT_GT(Reach(Pi), Reach(0));   // and it trails behind even more
    EXPECT_LT(Reach(Pi / 2), rest * 0.85f);
    Run({}, 180);
    EXPECT_NEAR(Reach(0), rest, 0.05f);
    EXPECT_NEAR(body.Height(), height, 0.05f);
}

TEST_F(Jelly, IsDentedWhereItIsTouched) {
    body.Settle(1, Vec2(0.0f));
    const float rest = Reach(0);
    // The poke comes from positive x, so the dent belongs at azimuth 0 and the far side may give
    // way only a little.
    body.Poke({3, 0}, 6);
    Run({}, 3);
    EXPECT_LT(Reach(0), rest - 0.15f);
    EXPECT_GT(Reach(Pi), rest - 0.05f);
}

TEST_F(Jelly, StaysInShapeWhateverHitsIt) {
    body.Settle(1, {40, 0});
    for (int hit = 0; hit < 30; ++hit) {
        body.Poke({1, 0.3f}, 7);
        body.Squash(5);
        body.Lean({30, 0});
        // The direction flips with every hit and only one frame lies between them, so the jelly
        // has no time to recover and the loads pile up.
        Run({.Velocity = {hit % 2 ? 60.0f : -60.0f, 0}, .IsDashing = true}, 1);
        // The lean is held to a length of 0.6; the rest of the limit is room for rounding.
        EXPECT_LE(glm::length(body.LeanNow()), 0.6001f);
        EXPECT_GT(body.Height(), 0.1f);
        EXPECT_LT(Reach(0), 6);
    }
}

TEST_F(Jelly, SurfaceFacesOutwardEverywhere) {
    body.Settle(1, Vec2(0.0f));
    Run({.Velocity = {6, 3}}, 20);
    for (float azimuth = 0; azimuth < Tau; azimuth += 0.4f)
        for (const float latitude : {0.0f, 3.3f, 5.2f, 8.0f}) {
            Vec3 place, normal;
            body.SurfaceFrame(azimuth, latitude, place, normal);
            EXPECT_NEAR(glm::length(normal), 1, 1e-4f);
            // A point on the body's axis at half the height of the surface point. An outward
            // normal leads away from it, so the product must be positive. Center is a position on
            // the ground, hence its y is used as z.
            const Vec3 inside(body.Center().x, place.y * 0.5f, body.Center().y);
            EXPECT_GT(glm::dot(normal, place - inside), 0) << azimuth << " " << latitude;
        }
}

// The seams, size and position of the model and the winding of its triangles make no difference.
TEST(JellyTemplate, TakesAnyModelOfABody) {
    constexpr float Radius = 3, Height = 4;
    constexpr std::uint32_t Around = 12;
    std::vector<Vec3> places;
    std::vector<std::uint32_t> triangles;
    for (const float height : {0.0f, Height})
        for (std::uint32_t column = 0; column <= Around; ++column) { // the last column coincides with the first
            const float turn = Tau * static_cast<float>(column) / Around, out = height > 0 ? Radius / 2 : Radius;
            // The model stands away from the origin, at x 5 and height 7, so the template has to
            // find its middle and its base by itself.
            places.emplace_back(5 + std::cos(turn) * out, 7 + height, std::sin(turn) * out);
        }
    for (std::uint32_t column = 0; column < Around; ++column) {
        // Each ring has 13 columns because of the repeated one, so the vertex above comes 13
        // later.
        const std::uint32_t low = column, high = column + Around + 1;
        triangles.insert(triangles.end(), {low, high + 1, high, low, low + 1, high + 1}); // these triangles face inward
    }
    Mesh model("Model");
    model.SetPositions(places);
    model.SetTriangles(triangles);
    model.RecalculateBounds();

    const JellyTemplate body = JellyTemplate::FromMesh(model);
    // The 26 vertices shrink to 24 points, since both ends of each ring are merged. Their places
    // differ by a rounding error in the sine, so they have to be matched by closeness.
    EXPECT_EQ(body.Points.size(), Around * 2);
    EXPECT_NEAR(body.HeightRatio, Height / Radius / JellyTemplate::TopHeight, 1e-4f);
    // The radius falls evenly from 1 at the base to 0.5 at the top, so a ring at half the height
    // expects 0.75.
    for (std::size_t ring = 0; ring < JellyTemplate::RingCount; ++ring) // the model is a cone without its tip
        EXPECT_NEAR(body.Profile[ring], 1 - 0.5f * JellyTemplate::RingHeights[ring] / JellyTemplate::TopHeight, 0.01f);
    const Vec3 a = body.Rest[body.Triangles[0]], b = body.Rest[body.Triangles[1]], c = body.Rest[body.Triangles[2]];
    // The cross product gives the side a triangle faces. It has to point away from a point inside
    // the body although the model's triangles face inward, so the template must have turned them.
    EXPECT_GT(glm::dot(glm::cross(b - a, c - a), (a + b + c) / 3.0f - Up * 0.45f), 0);
}
