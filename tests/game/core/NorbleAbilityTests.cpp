#include "game/core/AbilityZone.h"
#include "tests/game/support/Arena.h"

#include <gtest/gtest.h>

namespace {
TEST(Ability, WaitsHalfItsCooldownAtTheStartOfARound) {
    Arena arena;
    NorbleBody& body = arena.Spawn({0, 0}, "jelly");
    body.ResetAt({0, 0});
    arena.Run(2.7f);
    EXPECT_FALSE(body.TryAbility({1, 0}));
    arena.Run(0.1f);
    EXPECT_TRUE(body.TryAbility({1, 0}));
    EXPECT_FALSE(body.TryAbility({1, 0}));
    EXPECT_EQ(body.Ability->Uses, 1);
    EXPECT_EQ(body.Ability->CooldownFraction(), 1);
}

TEST(Ability, AWaveThrowsNearBodiesFarther) {
    Arena arena;
    NorbleBody& owner = arena.Spawn({0, 0}, "jelly");
    NorbleBody &near = arena.Spawn({2, 0}), &far = arena.Spawn({0, 3.5f}), &out = arena.Spawn({-3.9f, 0});
    NorbleBody &ghost = arena.Spawn({0, -2}), &shielded = arena.Spawn({-2, 0}, "pearl");
    ghost.GhostTimer = 1;
    shielded.TryAbility({1, 0});
    owner.Velocity = {1, 0};
    ASSERT_TRUE(owner.TryAbility({1, 0}));
    EXPECT_NEAR(near.Velocity.x, 17 * (1 - 0.65f * (2 - 0.9f) / 2.5f), 0.001f);
    EXPECT_NEAR(far.Velocity.y, 17 * 0.35f, 0.001f);
    EXPECT_EQ(near.StunTimer, 0.5f);
    for (const NorbleBody* spared : {&out, &ghost, &shielded}) EXPECT_EQ(spared->Velocity, Vec2(0.0f));
    EXPECT_FALSE(shielded.Shielded()); // the wave used up its shield
    EXPECT_EQ(owner.Velocity, Vec2(0.4f, 0));
}

TEST(Ability, ABlackHoleOpensBehindItsVictim) {
    Arena arena;
    NorbleBody &owner = arena.Spawn({0, 0}, "galaxy"), &victim = arena.Spawn({2, 0}), &behind = arena.Spawn({-2, 0});
    ASSERT_TRUE(owner.TryAbility({1, 0.3f}));
    ASSERT_EQ(arena.World.Zones.size(), 1u);
    EXPECT_NEAR(arena.World.Zones[0]->Center.x, 2 + 3.7f * 0.6f, 0.001f);
    arena.Run(0.5f);
    EXPECT_GT(victim.Position.x, 2.5f);
    EXPECT_FALSE(victim.TryDash({-1, 0}));
    EXPECT_EQ(behind.Position, Vec2(-2, 0));
    EXPECT_EQ(owner.Position, Vec2(0, 0));
    arena.Run(1.1f);
    EXPECT_TRUE(arena.World.Zones.empty());
}

TEST(Ability, AnIronBodyIsHardlyPushed) {
    const auto thrown = [](bool iron) {
        Arena arena;
        NorbleBody &attacker = arena.Spawn({0, 0}), &victim = arena.Spawn({1.81f, 0}, "chrome");
        victim.Stun(1);
        if (iron) victim.TryAbility({1, 0});
        EXPECT_EQ(victim.StunTimer > 0, !iron);
        attacker.TryDash({1, 0});
        arena.Frame();
        EXPECT_EQ(victim.StunTimer > 0, !iron);
        return victim.Velocity.x;
    };
    EXPECT_LT(thrown(true), thrown(false) * 0.6f);
}

TEST(Ability, AMeteorChargesAimsAndFlies) {
    Arena arena;
    NorbleBody& body = arena.Spawn({0, 0}, "lava");
    int launches = 0;
    body.Ability->Launched = [&] { ++launches; };
    ASSERT_TRUE(body.TryAbility({1, 0}));
    body.MoveInput = {0, 1}; // changes the aim while the meteor charges
    arena.Run(0.27f);
    EXPECT_TRUE(body.Ability->Charging());
    EXPECT_LT(glm::length(body.Velocity), 0.6f);
    arena.Run(0.02f);
    EXPECT_EQ(launches, 1);
    EXPECT_TRUE(body.Ability->MeteorActive());
    EXPECT_NEAR(glm::length(body.Velocity), 13.8f * 1.25f, 0.2f);
    EXPECT_GT(body.Velocity.y, 15);

    // Without control over the body, the charged meteor is not launched.
    arena.Run(1);
    body.Ability->Recharge();
    ASSERT_TRUE(body.TryAbility({1, 0}));
    body.ControlEnabled = false;
    arena.Run(0.3f);
    EXPECT_EQ(launches, 1);
    EXPECT_FALSE(body.Ability->Active());
}

TEST(Ability, AGoldRushRamsOnUntilAWaveStopsIt) {
    Arena arena;
    NorbleBody &rusher = arena.Spawn({0, 0}, "gold"), &victim = arena.Spawn({2.2f, 0}),
               &wave = arena.Spawn({0, 9}, "jelly");
    rusher.Velocity = {0, 8};
    ASSERT_TRUE(rusher.TryAbility({1, 0}));
    EXPECT_EQ(rusher.Velocity, Vec2(8, 0)); // keeps its old speed, which is higher than that of the rush
    EXPECT_FALSE(rusher.TryDash({1, 0}));
    rusher.Stun(1);
    EXPECT_EQ(rusher.StunTimer, 0);
    arena.Run(0.2f);
    EXPECT_EQ(victim.LastHitter, &rusher);
    EXPECT_TRUE(rusher.Rushing());
    EXPECT_GT(rusher.Velocity.x, 5);

    wave.Position = rusher.Position + Vec2(0, 2);
    ASSERT_TRUE(wave.TryAbility({0, -1}));
    EXPECT_FALSE(rusher.Rushing());
    EXPECT_LT(rusher.Velocity.y, -5);
    EXPECT_EQ(rusher.SpeedScale, 1);
}

TEST(Ability, AJetPassesThroughEverybody) {
    Arena arena;
    NorbleBody &jet = arena.Spawn({0, 0}, "water"), &other = arena.Spawn({2, 0}, "jelly");
    ASSERT_TRUE(jet.TryAbility({1, 0}));
    arena.Run(0.1f);
    ASSERT_TRUE(other.TryAbility({-1, 0})); // a wave hits the jet directly
    arena.Run(0.19f);
    EXPECT_GT(jet.Position.x, 3.5f);
    EXPECT_EQ(other.Position, Vec2(2, 0));
    arena.Run(0.02f);
    EXPECT_FALSE(jet.IsDashing() || jet.Intangible());
}

TEST(Ability, InkSlowsOthersAndSpeedsItsOwner) {
    Arena arena;
    NorbleBody &owner = arena.Spawn({0, 0}, "ink"), &other = arena.Spawn({1.9f, 0}, "ink");
    ASSERT_TRUE(owner.TryAbility({1, 0}));
    arena.Frame();
    EXPECT_EQ(owner.ZoneSpeed, 1.2f);
    EXPECT_EQ(other.ZoneSpeed, 0.65f);
    // Where two pools overlap, the newer one counts.
    ASSERT_TRUE(other.TryAbility({1, 0}));
    arena.Frame();
    EXPECT_EQ(owner.ZoneSpeed, 0.65f);
    EXPECT_EQ(other.ZoneSpeed, 1.2f);
}

TEST(Ability, OfAPuppetIsVisibleButPushesNobody) {
    Arena arena;
    NorbleBody &puppet = arena.Spawn({0, 0}, "jelly"), &other = arena.Spawn({2, 0});
    puppet.Puppet = true;
    Vec2 asked{0.0f};
    puppet.AbilityRequested.Add([&](Vec2 aim) { asked = aim; });
    EXPECT_FALSE(puppet.TryAbility({0, 0}));
    EXPECT_EQ(asked, puppet.Facing);
    puppet.Ability->NetActivated({0, 1});
    EXPECT_EQ(puppet.Ability->Uses, 1);
    EXPECT_FALSE(puppet.AbilityReady());
    EXPECT_EQ(other.Velocity, Vec2(0.0f));
}
} // namespace
