/*
 * Checks a match in which bodies collect falling drops for points, from the rain itself to the
 * ranking. The fixture builds four bodies without bots, skips the countdown, stops the rain and
 * empties the field, so the drops in a test are the ones it made itself. Tests put drops under a
 * body, run frames so that the game picks them up, then read scores, field states and what the
 * bench recorded. A test that starts a new round has to skip the countdown again before it hands
 * out drops.
 */
#include "game/minigames/drops/DropGrabGame.h"
#include "game/player/progress/PlayerStats.h"
#include "tests/game/player/PlayerTest.h"
#include "tests/game/support/MatchBench.h"

namespace {
struct DropGrab : PlayerTest {
    MatchBench Match{{.Mode = GameModeKind::DropGrab, .Players = 4, .WithPlayer = true, .WithBots = false}};
    // This refers to an object inside Match, so Match has to be declared first.
    DropGrabGame& Game = Match.GameAs<DropGrabGame>();

    DropGrab() {
        Match.SkipCountdown();
        Game.RainStart = Game.RainEnd = 0;
        Game.Field().ClearAll();
    }
    // Places single drops under the body and runs one frame, which picks them all up. With zero
    // drops the frame still runs.
    void Give(NorbleBody& body, int drops) {
        for (; drops > 0; --drops) Drop(body.Position, 1);
        Match.Frame();
    }
    // Puts a drop on the ground, ready to be picked up.
    void Drop(Vec2 place, int value) { Game.Field().Rain(place, value).State = DropState::Landed; }
    // A value of 0 counts drops of every value.
    int Count(DropState state, int value = 0) {
        int count = 0;
        for (const DropField::Drop& drop : Game.Field().Drops())
            count += drop.State == state && (value == 0 || drop.Value == value);
        return count;
    }
};

TEST_F(DropGrab, DropsFallLandAndArePickedUp) {
    NorbleBody& player = Match.Body(0);
    Game.Field().Rain(player.Position, 3);
    Game.Field().Rain(player.Position, 1);
    // The fall ends between 0.74 s and 0.84 s, and both drops are then collected where they land.
    Match.Run(0.74f);
    EXPECT_EQ(Game.Score(player), 0); // the drops are still falling
    Match.Run(0.1f);
    EXPECT_EQ(Game.Score(player), 4);
    EXPECT_EQ(Match.Told.Pops, (std::vector<std::string>{"+3", "+1"}));
    EXPECT_EQ(Match.Told.Heard(SfxId::PickupBig), 1);
    EXPECT_EQ(PlayerStats::Get(Stat::Drops), 4);
    EXPECT_EQ(PlayerStats::Get(Stat::GoldenDrops), 1);

    // Drops that nobody picks up dry up.
    Drop({0, 0}, 1);
    // The drop is still there after 13.9 s and gone after 14.1 s.
    Match.Run(13.9f);
    EXPECT_EQ(Count(DropState::Landed), 1);
    Match.Run(0.2f);
    EXPECT_EQ(Count(DropState::Landed), 0);
}

TEST_F(DropGrab, ATieGoesToThePlayerWhoScoredFirst) {
    // Each call runs its own frame, so body 2 reaches three points one frame before body 1.
    Give(Match.Body(2), 3);
    Give(Match.Body(1), 3);
    Give(Match.Body(0), 2);
    NorbleList ranking;
    Game.BuildRanking(Match.Norbles, {}, ranking);
    EXPECT_EQ(ranking, (NorbleList{&Match.Body(2), &Match.Body(1), &Match.Body(0), &Match.Body(3)}));
}

TEST_F(DropGrab, AHitSpillsDrops) {
    // Lost equals three times Golden plus Water. With 40 drops the weak hit costs a fifth, 8 = 3 +
    // 5, and the strong burst costs 12 = 3 + 9. A single drop is still lost, but an impact of 4.4
    // spills nothing even with a burst.
    struct {
        int Had;
        float Impact;
        bool Burst;
        int Lost, Golden, Water;
    } const cases[] = {
        {1, 5, false, 1, 0, 1},   {30, 5, false, 6, 1, 3},   {40, 5, false, 8, 1, 5},
        {40, 10, true, 12, 1, 9}, {30, 4.4f, true, 0, 0, 0}, {0, 9, true, 0, 0, 0},
    };
    NorbleBody &hitter = Match.Body(1), &victim = Match.Body(2);
    for (const auto& each : cases) {
        SCOPED_TRACE(each.Had);
        Match.Round().StartRound();
        Match.SkipCountdown();
        Game.Field().ClearAll();
        Give(victim, each.Had);
        Game.Field().ClearAll();
        // No frame runs after the hit, so the spilled drops are still in flight when they are
        // counted.
        Match.World.NorbleHit(hitter, victim, each.Impact, each.Burst);
        EXPECT_EQ(Game.Score(victim), each.Had - each.Lost);
        EXPECT_EQ(Count(DropState::Flying, 3), each.Golden);
        EXPECT_EQ(Count(DropState::Flying, 1), each.Water);
    }
}

TEST_F(DropGrab, AFallCostsHalfTheDrops) {
    NorbleBody& player = Match.Body(0);
    Give(player, 5);
    const std::size_t lines = Match.Told.Feed.size();
    player.Position = {8, 0};
    Match.Frame();
    // Half of five is rounded down, so two drops are lost and three stay.
    EXPECT_EQ(Game.Score(player), 3);
    EXPECT_EQ(Match.Told.Pops.back(), "-2");
    EXPECT_EQ(Match.Told.Feed.size(), lines + 2); // one line for the lost drops, one for the fall
    // Respawning takes 1.4 s after the fall itself.
    Match.Run(2.2f);
    EXPECT_FALSE(player.Collides());
    Match.Run(0.1f);
    EXPECT_TRUE(player.Collides());
    EXPECT_LT(glm::length(player.Position), 3.3f);
}

TEST_F(DropGrab, ManyDropsMakeABodyBigHeavyAndSlow) {
    NorbleBody& body = Match.Body(1);
    const float before = body.Radius;
    Give(body, 30);
    Match.Run(1);
    EXPECT_FLOAT_EQ(body.Radius, before * 1.3f);
    EXPECT_FLOAT_EQ(body.GameMassScale, 1.45f);
    EXPECT_FLOAT_EQ(body.GameSpeedScale, 0.84f);
    Match.Round().StartRound();
    EXPECT_EQ(body.Radius, before);
    EXPECT_EQ(body.GameMassScale, 1);
    EXPECT_EQ(Game.Score(body), 0);
}

TEST_F(DropGrab, RainsHarderAtTheEnd) {
    // Equal values keep the rate of rain the same for the whole round.
    Game.RainStart = Game.RainEnd = 3;
    Match.Run(59.8f);
    EXPECT_EQ(Match.Told.Said("drops.downpour"), 0);
    Match.Run(10);
    EXPECT_EQ(Match.Told.Said("drops.downpour"), 1);
    EXPECT_EQ(Match.Told.Heard(SfxId::Downpour), 1);
    EXPECT_GT(Count(DropState::Landed) + Count(DropState::Falling), Game.MaxOnGround);
    EXPECT_TRUE(Match.RunToResults(20));
}

TEST_F(DropGrab, DropsDoNotCountAfterTheEnd) {
    Give(Match.Body(1), 2);
    while (Match.Round().IsPlaying()) Match.Frame();
    ASSERT_EQ(Match.Round().Winner(), &Match.Body(1));
    // Five drops would beat the winner's two if they still counted.
    Give(Match.Body(2), 5);
    EXPECT_EQ(Game.Score(Match.Body(2)), 0);
    EXPECT_TRUE(Match.RunToResults(5));
}
} // namespace
