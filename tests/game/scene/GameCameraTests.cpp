/*
 * Drives the game camera through its kinds of shots and checks the result by where points of the
 * world land on the screen. The fixture creates the rig, and Run moves the clock and the scene
 * together in steps of a sixtieth of a second. Framing with true takes effect at once, while false
 * glides there and needs Run before the end position can be checked. Places on the screen go from
 * 0 to 1, with 0 at the left and at the bottom.
 */
#include "engine/app/Display.h"
#include "engine/base/Clock.h"
#include "engine/base/Statics.h"
#include "engine/scene/Scene.h"
#include "game/scene/GameCamera.h"
#include "game/scene/RenderKit.h"

#include <gtest/gtest.h>

namespace {
struct Filming : testing::Test {
    // The rig is a member and already exists when this runs, so the size applies to the framing
    // calls that follow.
    Filming() { Display::SetSize(1600, 900); }
    ~Filming() override {
        // The scene goes first, so its objects are gone when the static state is reset.
        Scene::Clear();
        Statics::ResetAll();
    }

    static void Run(float seconds) {
        // Time is rounded up to whole steps: Run(0.01f) still advances by a full sixtieth.
        for (float passed = 0; passed < seconds; passed += 1.0f / 60) {
            Clock::Advance(1.0f / 60);
            Scene::Step();
        }
    }
    static Vec3 Ahead() { return Camera::Main()->Object().WorldRotation() * Forward; }
    static Vec3 Place() { return Camera::Main()->Object().WorldPosition(); }

    GameCamera& rig = GameCamera::Create();
};
} // namespace

TEST_F(Filming, ShowsTheWholeArenaOnEveryScreen) {
    const auto expectFits = [](Vec2 half, bool isRound, const char* what) {
        // Starts outside the screen's range of 0 to 1, so the first point replaces both values.
        Vec2 low(9.0f), high(-9.0f);
        for (int step = 0; step < 32; ++step) {
            const float turn = Tau * static_cast<float>(step) / 32;
            Vec2 edge(std::cos(turn), std::sin(turn));
            // Pushes a point of the circle out to a square. At 45 degrees (0.71, 0.71) becomes (1,
            // 1), so the corners of the rectangle are among the 32 points.
            if (!isRound) edge /= std::max(std::abs(edge.x), std::abs(edge.y));
            const Vec3 seen = Camera::Main()->ToViewport({edge.x * half.x, 0, edge.y * half.y});
            low = glm::min(low, Vec2(seen));
            high = glm::max(high, Vec2(seen));
        }
        EXPECT_GE(low.x, 0) << what;
        EXPECT_GE(low.y, 0) << what;
        EXPECT_LE(high.x, 1) << what;
        EXPECT_LE(high.y, 0.93f) << what; // the top is for the clock and the names
        // The camera must not be farther away than necessary.
        EXPECT_GT(std::max(high.x - low.x, high.y - low.y), 0.75f) << what;
    };
    for (const auto& [width, height] : {std::pair(1600, 900), {1280, 590}, {1024, 768}, {590, 1280}}) {
        Display::SetSize(width, height);
        rig.FrameCircle({0, 0}, 7.5f, true);
        expectFits(Vec2(7.5f), true, "round");
        rig.FrameRect({-12, -7, 24, 14}, true);
        expectFits({12, 7}, false, "rectangular");
    }
}

TEST_F(Filming, FollowsAnArenaThatMovesOrShrinks) {
    rig.FrameCircle({0, 0}, 7.5f, true);
    const Vec3 before = Place();
    rig.FrameCircle({5, 0}, 7.5f, false);
    Run(0.25f);
    EXPECT_GT(Place().x, 1);
    EXPECT_LT(Place().x, 4.5f); // the camera moves smoothly instead of jumping
    Run(3);
    EXPECT_LT(glm::distance(Place(), before + Right * 5.0f), 0.02f);
    rig.FrameCircle({5, 0}, 4, false);
    Run(3);
    // A radius of 4 instead of 7.5 is about half, so the camera must come clearly closer.
    EXPECT_LT(Place().y, before.y * 0.75f);
}

TEST_F(Filming, TurnsTheShortWayBetweenShots) {
    rig.Shot({0, 1, 0}, 5, 10, 170, 30, true);
    // From 170 to -170 is 20 degrees through 180, but 340 the other way round. On the short way
    // the view stays near -z, while the long way would turn it toward +z.
    rig.Shot({0, 1, 0}, 5, 10, -170, 30, false);
    Run(0.2f);
    EXPECT_LT(Ahead().z, -0.9f);
    Run(3);
    EXPECT_NEAR(Camera::Main()->FieldOfView, 30, 0.01f);
    rig.Focus({0, 0, 0}, 9);
    Run(4);
    EXPECT_GT(Ahead().z, 0.7f);
    // Focus looks at the origin here, so the camera's distance from it is simply the length of its
    // position.
    EXPECT_NEAR(glm::length(Place()), 9, 0.01f);
}

TEST_F(Filming, ShowsAWinnerBelowTheMessageThenBesideTheResultsCard) {
    for (const auto& [width, height] : {std::pair(1600, 900), {1280, 590}}) {
        Display::SetSize(width, height);
        const Vec3 winner{3, 0.5f, -2};
        for (const float yaw : {0.0f, 180.0f}) {
            rig.FrameBelowMessage(winner);
            Run(3);
            Vec3 seen = Camera::Main()->ToViewport(winner);
            EXPECT_NEAR(seen.x, 0.5f, 0.01f);
            EXPECT_GT(seen.y, 0.15f) << "the winner's feet are still in the picture";
            EXPECT_LT(seen.y, 0.25f) << "the message ends at 0.52, and a hat and a crown need room";
            rig.FrameBesideCard(winner, yaw);
            Run(3);
            seen = Camera::Main()->ToViewport(winner);
            EXPECT_GT(seen.x, 0.8f) << width; // the card ends at 0.72
            EXPECT_LT(seen.x, 0.92f) << width;
            EXPECT_NEAR(seen.y, 0.5f, 0.01f);
        }
        // The sideways shift for the card must not remain: a normal shot has the winner in the
        // middle again.
        rig.Focus(winner, 11);
        Run(3);
        EXPECT_NEAR(Camera::Main()->ToViewport(winner).x, 0.5f, 0.01f);
    }
}

TEST_F(Filming, LimitsTheStrengthAndLengthOfShakes) {
    rig.FrameCircle({0, 0}, 7.5f, true);
    const Vec3 still = Place();
    float farthest = 0;
    for (int frame = 0; frame < 12; ++frame) {
        // Twelve shakes within 0.2 seconds would add up to 6 if their strengths were simply
        // summed. The limit below must hold all the same.
        rig.Shake(0.5f);
        Run(0.01f);
        farthest = std::max(farthest, glm::distance(Place(), still));
    }
    EXPECT_GT(farthest, 0.05f);
    EXPECT_LE(farthest, GameCamera::StrongestShake * 1.5f);
    Run(0.6f);
    EXPECT_LT(glm::distance(Place(), still), 1e-4f);
}

TEST_F(Filming, KnowsTheSizeOfAPixelInTheWorld) {
    rig.FrameCircle({0, 0}, 7.5f, true);
    const Camera& camera = *Camera::Main();
    // The point where the middle of the view meets the ground. From height 10 with Ahead().y =
    // -0.5 it is 10 / 0.5 = 20 units along the view.
    const Vec3 aim = Place() + Ahead() * (Place().y / -Ahead().y);
    // The number of pixels that one unit to the right covers there, so its inverse is the size of
    // a pixel.
    const float pixel = camera.ToScreen(aim + Right).x - camera.ToScreen(aim).x;
    EXPECT_NEAR(GameCamera::WorldPerPixel(), 1 / pixel, 0.0005f);
    EXPECT_FLOAT_EQ(RenderKit::FeatherWidth(1.5f), 1.5f * GameCamera::WorldPerPixel());
    // However many pixels are asked for, the soft edge is no wider than 0.12 in the world.
    EXPECT_FLOAT_EQ(RenderKit::FeatherWidth(1000), 0.12f);
}
