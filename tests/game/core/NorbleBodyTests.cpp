#include "tests/game/support/Arena.h"

#include <gtest/gtest.h>

namespace {
TEST(Dash, ReplacesTheOldVelocityAndNeedsACooldown) {
    Arena arena;
    NorbleBody& body = arena.Spawn({0, 0});
    body.Velocity = {0, 5};
    ASSERT_TRUE(body.TryDash({3, 0}));
    EXPECT_EQ(body.Velocity, Vec2(13, 0));
    EXPECT_EQ(body.Facing, Vec2(1, 0));

    arena.Run(0.5f);
    const Vec2 before = body.Velocity;
    const float cooldown = body.DashCooldownLeft;
    EXPECT_FALSE(body.TryDash({0, 1}));
    EXPECT_EQ(body.Velocity, before);
    EXPECT_EQ(body.DashCooldownLeft, cooldown);

    arena.Run(0.65f);
    EXPECT_TRUE(body.TryDash({0, 1}));
}

TEST(Dash, SlidesThroughItsLastFrame) {
    Arena arena;
    NorbleBody& body = arena.Spawn({0, 0});
    body.MoveInput = {-1, 0};
    body.StartDash({1, 0}, 13, 0.015f);
    arena.Frame();
    arena.Frame(); // the dash ends during this frame, but steering starts with the next one
    EXPECT_FALSE(body.IsDashing());
    EXPECT_GT(body.Velocity.x, 12.9f);
    arena.Frame();
    EXPECT_LT(body.Velocity.x, 12.75f);
}

TEST(Dash, OfAPuppetIsOnlyRequested) {
    Arena arena;
    NorbleBody& body = arena.Spawn({0, 0});
    body.Puppet = true;
    Vec2 asked{0.0f};
    body.DashRequested.Add([&](Vec2 direction) { asked = direction; });
    EXPECT_FALSE(body.TryDash({0, 2}));
    EXPECT_EQ(asked, Vec2(0, 1));
    EXPECT_EQ(body.Velocity, Vec2(0.0f));
    EXPECT_TRUE(body.DashReady());
}

TEST(Body, RunsAtItsCapAndHalfAsFastWhenThin) {
    Arena arena;
    NorbleBody& body = arena.Spawn({0, 0});
    body.MoveInput = {3, 4}; // an input longer than 1 counts as 1
    arena.Run(2);
    EXPECT_NEAR(glm::length(body.Velocity), body.MaxSpeed, 0.06f);
    EXPECT_NEAR(body.Facing.y, 0.8f, 0.001f);
    body.WantsThin = true;
    arena.Run(2);
    EXPECT_NEAR(glm::length(body.Velocity), body.MaxSpeed * 0.55f, 0.06f);
}

TEST(Body, TurnsTowardItsMotionEvenStraightBack) {
    Arena arena;
    NorbleBody& body = arena.Spawn({0, 0});
    body.Facing = {1, 0};
    body.MoveInput = {-1, 0};
    arena.Run(0.6f);
    EXPECT_LT(body.Facing.x, -0.99f);
}

TEST(Body, KeepsTheLongerStun) {
    Arena arena;
    NorbleBody& body = arena.Spawn({0, 0});
    body.Stun(0.5f);
    body.Stun(0.3f);
    EXPECT_EQ(body.StunTimer, 0.5f);
}

TEST(Body, FallsDrownsAndComesBackAsAGhost) {
    Arena arena;
    NorbleBody& body = arena.Spawn({3, 0}, "lava");
    int wet = 0;
    body.FellIntoWater.Add([&](NorbleBody&) { ++wet; });
    ASSERT_TRUE(body.TryAbility({1, 0})); // starts to charge a meteor
    int launches = 0;
    body.Ability->Launched = [&] { ++launches; };
    body.Velocity = {2, 0};
    body.BeginFall();
    arena.Run(0.8f);
    EXPECT_EQ(body.State, NorbleState::Falling);
    EXPECT_GT(body.Position.x, 3.3f); // the body drifts on while it falls
    arena.Run(0.1f);
    EXPECT_EQ(body.State, NorbleState::Gone);
    EXPECT_FALSE(body.Object().IsActive());
    EXPECT_EQ(wet, 1);
    EXPECT_EQ(launches, 0);

    body.LastHitter = body;
    body.Team = 1;
    body.Radius = 1.1f;
    body.ControlEnabled = false;
    body.Respawn({0, 4}, 1.4f);
    EXPECT_TRUE(body.Object().IsActive());
    EXPECT_TRUE(body.Intangible());
    EXPECT_EQ(body.Facing, Vec2(0, -1)); // the body faces the middle
    // These belong to the mode, so they survive a respawn.
    EXPECT_TRUE(body.LastHitter);
    EXPECT_EQ(body.Team, 1);
    EXPECT_EQ(body.Radius, 1.1f);
    EXPECT_FALSE(body.ControlEnabled);
    arena.Run(1.5f);
    EXPECT_FALSE(body.Intangible());
}

TEST(Puppet, FollowsItsHostThroughEveryState) {
    Arena arena;
    NorbleBody& body = arena.Spawn({0, 0});
    body.Puppet = true;
    int falls = 0, wet = 0;
    body.FallStarted.Add([&](NorbleBody&) { ++falls; });
    body.FellIntoWater.Add([&](NorbleBody&) { ++wet; });
    const auto wait = [&](int frames) {
        for (; frames > 0; --frames) body.PuppetTick(0.01f);
    };
    body.NetApplyState(NorbleState::Falling);
    body.NetApplyState(NorbleState::Falling);
    EXPECT_EQ(falls, 1);
    wait(90);
    EXPECT_EQ(body.State, NorbleState::Gone);
    EXPECT_EQ(wet, 0); // only the host reports that a body fell into the water
    // The message that the body came back was lost. It must still be seen to fall again.
    body.NetApplyState(NorbleState::Falling);
    wait(50);
    EXPECT_EQ(body.State, NorbleState::Falling);
    body.NetApplyState(NorbleState::Active);
    EXPECT_TRUE(body.Object().IsActive());
}
} // namespace
