/*
 * Checks how particles move, age, look and are stored, without drawing anything. Tests emit into a
 * system made by Make, let Run advance the clock and step the scene, and read the result through
 * Shown, which has the system prepare its instances for a fixed viewpoint. The fixture resets the
 * engine's statics after a test, since the clock and the scene are shared.
 */
#include "engine/base/Clock.h"
#include "engine/base/HeapCounter.h"
#include "engine/base/Statics.h"
#include "engine/render/ParticleSystem.h"
#include "engine/scene/Scene.h"

#include <gtest/gtest.h>

namespace {
struct Particles : testing::Test {
    const Viewpoint view{.Position = {0, 0, -10}};

    ~Particles() override { Statics::ResetAll(); }

    static ParticleSystem& Make(int capacity) { return SceneObject::Create("Drops").Add<ParticleSystem>(capacity); }
    // Rounds to whole frames of equal length: 2 seconds at 144 frames per second are 288 steps.
    // The clock moves first, so that the step sees the new time.
    static void Run(float seconds, float framesPerSecond = 60) {
        for (int frame = RoundToInt(seconds * framesPerSecond); frame > 0; --frame) {
            Clock::Advance(1 / framesPerSecond);
            Scene::Step();
            Scene::EndFrame();
        }
    }
    // The span owns nothing and shows the system's current instances. Values needed after another
    // Run or Shown must be copied out first.
    std::span<const Instance> Shown(ParticleSystem& system) const {
        system.Prepare(view);
        return system.Instances;
    }
};
} // namespace

TEST_F(Particles, FlyAlikeAtEveryFrameRate) {
    const struct {
        const char* Name;
        // Confetti gets a tolerance a hundred times wider, because wind and drag change its speed
        // along the way and the step length then affects the path a little.
        float Gravity, Wind, Limit, Dampening, Tolerance;
    } kinds[] = {{"drops fall as thrown", 1.6f, 0, 0, 0, 1e-3f}, {"confetti flutters", 0.32f, 1.1f, 3.2f, 0.08f, 0.1f}};
    for (const auto& kind : kinds) {
        SCOPED_TRACE(kind.Name);
        Vec3 ends[3];
        for (int run = 0; run < 3; ++run) {
            ParticleSystem& system = Make(1);
            system.Gravity = kind.Gravity;
            system.Turbulence = {kind.Wind, 0.5f, 0.4f};
            system.Drag = {kind.Limit, kind.Dampening};
            system.Emit({.Position = {1, 2, 3}, .Velocity = {1, 5, 0}, .Lifetime = 5});
            Run(2, std::array{30.0f, 60.0f, 144.0f}[static_cast<std::size_t>(run)]);
            // Copies the position before the reset, which clears the way for the next run to start
            // from the same state.
            ends[run] = Shown(system)[0].Position;
            Statics::ResetAll();
        }
        EXPECT_LT(glm::distance(ends[0], ends[1]), kind.Tolerance);
        EXPECT_LT(glm::distance(ends[1], ends[2]), kind.Tolerance);
        // Without wind or drag the height follows the throw formula: 2 + 10 - 31.392 = -19.392
        // after two seconds, with gravity as a multiple of 9.81.
        if (kind.Wind == 0) EXPECT_NEAR(ends[1].y, 2 + 5 * 2 - 0.5f * 1.6f * 9.81f * 4, 1e-2f);
    }
}

TEST_F(Particles, AreDroppedWhileTheSystemIsFull) {
    ParticleSystem& system = Make(2);
    system.Emit({.Position = {1, 0, 0}, .Lifetime = 0.5f});
    system.Emit({.Position = {2, 0, 0}, .Lifetime = 2});
    system.Emit({.Position = {3, 0, 0}, .Lifetime = 2});
    EXPECT_EQ(system.LiveCount(), 2);
    Run(1);
    EXPECT_EQ(system.LiveCount(), 1) << "the first has lived its life";
    system.Emit({.Position = {4, 0, 0}});
    const auto shown = Shown(system);
    ASSERT_EQ(shown.size(), 2u);
    // The sum leaves the order open, and of the positions 1 to 4 only 2 and 4 add up to 6. So the
    // third particle was dropped, not kept waiting for a free place.
    EXPECT_EQ(shown[0].Position.x + shown[1].Position.x, 6);
    system.Clear();
    EXPECT_EQ(system.LiveCount(), 0);
    EXPECT_TRUE(system.Instances.empty()) << "nothing of them is drawn any more";
}

TEST_F(Particles, RefuseInvalidValues) {
    ParticleSystem& system = Make(8);
    system.Emit({.Lifetime = 0});
    system.Emit({.Position = {NAN, 0, 0}});
    system.Emit({.Velocity = {0, INFINITY, 0}});
    EXPECT_EQ(system.LiveCount(), 0);
}

TEST_F(Particles, GrowFadeAndTurnOverTheirLives) {
    ParticleSystem& system = Make(2);
    system.SizeOverLife = Curve::Linear(1, 3);
    system.ColorOverLife = ColorGradient({}, {{0, 1}, {1, 0}});
    system.Spin = {{-7, -5, -6}, {7, 5, 6}};
    for (int index = 0; index < 2; ++index) system.Emit({.Size = 0.2f, .Lifetime = 2, .Tint = {5, 0.5f, 0, 0.8f}});
    // At the start of life both curves give 1, so this is the emitted tint: red 5 is cut to 255,
    // green 0.5 becomes 128 and alpha 0.8 becomes 204.
    EXPECT_EQ(Shown(system)[0].Tint, Color32(255, 128, 0, 204));
    const Quat start = Shown(system)[0].Rotation;
    Run(1);
    const auto shown = Shown(system);
    // Halfway through its life of 2 seconds the size factor is 2, so 0.2 becomes 0.4, and the
    // alpha factor is 0.5, so 204 becomes 102.
    EXPECT_NEAR(shown[0].Size, 0.4f, 1e-3f);
    EXPECT_NEAR(shown[0].Tint.A, 102, 1);
    EXPECT_NE(shown[0].Rotation, start);
    EXPECT_NE(shown[0].Rotation, shown[1].Rotation) << "each turns at a rate of its own";
}

TEST_F(Particles, AreSortedByDistanceAndLimitedInSize) {
    ParticleSystem& system = Make(3);
    system.SortsByDistance = true;
    system.LargestOnScreen = 0.5f;
    // The viewpoint is at z = -10, so the distances 2, 8 and 5 become z = -8, -2 and -5, emitted
    // in an order that is not sorted yet.
    for (const float distance : {2.0f, 8.0f, 5.0f}) system.Emit({.Position = {0, 0, distance - 10}, .Size = 4});
    const auto shown = Shown(system);
    EXPECT_EQ(shown[0].Position.z, -2) << "far to near";
    EXPECT_EQ(shown[2].Position.z, -8);
    EXPECT_EQ(shown[0].Size, 4);
    // The limit is half of the visible height, which grows with distance: 2 * HalfHeight * 2 at
    // two units. At eight units it is four times as large and leaves the size of 4 alone.
    EXPECT_NEAR(shown[2].Size, 0.5f * 2 * view.HalfHeight * 2, 1e-4f) << "two units away it is cut down";
}

TEST_F(Particles, FollowScaledOrUnscaledTime) {
    ParticleSystem& game = Make(1);
    ParticleSystem& menu = Make(1);
    menu.UsesUnscaledTime = true;
    for (ParticleSystem* system : {&game, &menu}) system->Emit({.Velocity = {1, 0, 0}, .Lifetime = 5});
    Clock::SetScale(0);
    Run(1);
    EXPECT_EQ(Shown(game)[0].Position.x, 0);
    EXPECT_NEAR(Shown(menu)[0].Position.x, 1, 1e-3f);
}

TEST_F(Particles, TakeNoMemoryOnceTheSystemExists) {
    ParticleSystem& system = Make(900);
    system.SortsByDistance = true;
    Run(0.1f);
    const std::int64_t before = HeapCounter::Total();
    for (int frame = 0; frame < 120; ++frame) {
        // 3,000 per second: more than the system holds.
        for (int count = 0; count < 50; ++count) system.Emit({.Lifetime = 0.5f});
        Run(1 / 60.0f);
        Shown(system);
    }
    EXPECT_EQ(HeapCounter::Total() - before, 0);
    // Particles living 0.5 seconds at 3,000 per second would need 1,500 places, so the 900 run
    // full. One step frees about 50 of them, which leaves roughly 850.
    EXPECT_GT(system.LiveCount(), 800);
}
