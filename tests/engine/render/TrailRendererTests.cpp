/*
 * Drives a TrailRenderer frame by frame and inspects the mesh it builds. Move advances the clock,
 * shifts the object, steps the scene and then prepares the trail for a viewer 50 above it. The
 * tests read positions, texture coordinates and triangles from the resulting geometry. The
 * expected numbers follow from the fixture's settings: at 6 units a second, a lifetime of half a
 * second makes a trail 3 long.
 */
#include "engine/base/Clock.h"
#include "engine/base/HeapCounter.h"
#include "engine/base/Statics.h"
#include "engine/render/TrailRenderer.h"
#include "engine/scene/Scene.h"

#include <gtest/gtest.h>

namespace {
struct Trails : testing::Test {
    // Looks straight down, so a ribbon that faces the viewer lies flat in x and z.
    Viewpoint above{.Up = Forward, .Forward = -Up};
    SceneObject& object = SceneObject::Create("Trail");
    TrailRenderer& trail = object.Add<TrailRenderer>();

    Trails() {
        trail.Lifetime = 0.5f;
        trail.WidthMultiplier = 0.8f;
        trail.Width = Curve::Linear(1, 0);
    }
    ~Trails() override { Statics::ResetAll(); }

    void Move(Vec3 velocity, float seconds) {
        // Frames last 1/60 of a second, so 0.25 seconds make 15 of them.
        for (int frame = RoundToInt(seconds * 60); frame > 0; --frame) {
            Clock::Advance(1 / 60.0f);
            object.SetPosition(object.Position() + velocity / 60.0f);
            Scene::Step();
            Scene::EndFrame();
            above.Position = object.Position() + Up * 50.0f;
            trail.Prepare(above);
        }
    }
    const Mesh& Shape() const { return *trail.Geometry(); }
    bool IsEmpty() const { return Shape().Triangles().empty(); }
    // The width of the trail at this x.
    float WidthAt(float x) const {
        // This holds for trails along x at z = 0, with half the width on either side. At 6 units a
        // second the object moves 0.1 a frame, so a window of 0.12 spans at least one frame's
        // position. Without a vertex there the result is 0.
        float width = 0;
        for (const Vec3& position : Shape().Positions())
            if (std::abs(position.x - x) < 0.06f) width = std::max(width, std::abs(position.z) * 2);
        return width;
    }
};
} // namespace

TEST_F(Trails, TaperTowardTheOldEnd) {
    Move({6, 0, 0}, 2);
    const Bounds bounds = Shape().LocalBounds();
    EXPECT_NEAR(bounds.Max().x, 12, 1e-3f);
    EXPECT_NEAR(bounds.Min().x, 9, 1e-3f) << "half a second behind";
    EXPECT_NEAR(WidthAt(12), 0.8f, 1e-3f);
    // 10.5 is halfway between 9 and 12, where the curve gives 0.8 * 0.5 = 0.4.
    EXPECT_NEAR(WidthAt(10.5f), 0.4f, 0.03f);
    // The coordinate runs from 0 at the object to 1 at the old end.
    for (std::size_t vertex = 0; vertex < Shape().Uvs().size(); ++vertex)
        EXPECT_NEAR(Shape().Uvs()[vertex].x, (12 - Shape().Positions()[vertex].x) / 3, 1e-3f);
}

TEST_F(Trails, StayBehindWhenSwitchedOffAndStartAgain) {
    Move({6, 0, 0}, 0.5f);
    trail.SetEmitting(false);
    Move({6, 0, 0}, 0.25f);
    EXPECT_NEAR(Shape().LocalBounds().Max().x, 3, 1e-3f);
    // The end at 3 is now 0.25 seconds old, half its lifetime, for which the curve gives 0.4.
    EXPECT_LT(WidthAt(3), 0.5f) << "its loose end thins out too";
    trail.SetEmitting(true);
    Move({6, 0, 0}, 0.1f);
    // The trail stopped at 3 and resumed at 4.5, so 3.8 lies in the gap. The object is now at 5.1.
    EXPECT_EQ(WidthAt(3.8f), 0) << "the gap stays open";
    EXPECT_GT(WidthAt(5.1f), 0);
    trail.SetEmitting(false);
    // 0.6 seconds is longer than the lifetime, so even the newest piece has expired.
    Move({6, 0, 0}, 0.6f);
    EXPECT_TRUE(IsEmpty());
}

TEST_F(Trails, ForgetEverythingWhenClearedOrHidden) {
    const std::function<void()> ways[] = {[&] { trail.Clear(); },
                                          [&] {
                                              object.SetActive(false);
                                              object.SetActive(true);
                                          }};
    for (const auto& forget : ways) {
        Move({6, 0, 0}, 0.5f);
        forget();
        // If an old point survived, the mesh would stretch 20 along z, while a new piece is at
        // most 0.8 wide.
        object.SetPosition(object.Position() + Vec3(0, 0, 20));
        trail.Prepare(above);
        EXPECT_TRUE(IsEmpty());
        Move({6, 0, 0}, 0.1f);
        EXPECT_LT(Shape().LocalBounds().Size().z, 1) << "no streak from the old place";
    }
}

// Where a ribbon is twisted, some triangles face away from the viewer or leave a hole.
TEST_F(Trails, NeverTwistHoweverSharpTheTurn) {
    // Width repeats the fixture's WidthMultiplier, and the expected area below depends on the two
    // being equal.
    constexpr float Speed = 12, Width = 0.8f;
    trail.CapVertices = 4;
    trail.Width = Curve();
    std::uint32_t chance = 1;
    for (int turn = 0; turn < 500; ++turn) {
        // The fixed seed gives the same turns in every run, and unsigned overflow simply wraps.
        // The upper 24 bits divided by 2^24 fit a float exactly and stay below 1.
        chance = chance * 1664525 + 1013904223;
        const float angle = static_cast<float>(chance >> 8) / 16777216.0f * Tau;
        Move(Vec3(std::cos(angle), 0, std::sin(angle)) * Speed, 0.25f);
        const auto& corners = Shape().Triangles();
        float area = 0;
        for (std::size_t at = 0; at < corners.size(); at += 3) {
            const Vec3 a = Shape().Positions()[corners[at]], b = Shape().Positions()[corners[at + 1]],
                       c = Shape().Positions()[corners[at + 2]];
            // A positive y means that the triangle faces up to the viewer. The cross product is
            // twice the area, hence the half below; the small negative limit leaves room for
            // rounding.
            const float faces = glm::cross(b - a, c - a).y;
            ASSERT_GT(faces, -2e-3f) << "after turn " << turn;
            area += faces * 0.5f;
        }
        // A turn lasts 0.25 seconds, so the first needs 0.7 * 0.8 * 12 * 0.25 = 1.68. From the
        // second on the lifetime caps the time at 0.5, which needs 3.36.
        ASSERT_GT(area, 0.7f * Width * Speed * std::min(trail.Lifetime, 0.25f * static_cast<float>(turn + 1)));
    }
}

TEST_F(Trails, TakeNoMemoryOnceWarm) {
    // One second is twice the lifetime, so the trail has reached full length and dropped old
    // points before counting begins.
    Move({6, 0, 0}, 1);
    const std::int64_t before = HeapCounter::Total();
    Move({0, 0, 6}, 1);
    trail.SetEmitting(false);
    Move({0, 0, 6}, 1);
    EXPECT_EQ(HeapCounter::Total() - before, 0);
}
