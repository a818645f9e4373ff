/*
 * Checks a floor of stones that crack and sink under the bodies standing on them, until one body
 * is left. Each test places bodies or leaves them standing, runs the match for a set time and
 * reads the state of a stone and of the round. Times lie just before or just after an expected
 * change, so they depend on the game's own delays.
 */
#include "game/minigames/hexfall/HexFallGame.h"
#include "tests/game/support/MatchBench.h"

#include <gtest/gtest.h>
#include <set>

namespace {
class HexFall : public testing::Test {
protected:
    MatchBench match{{.Mode = GameModeKind::HexFall, .Players = 2, .WithBots = false}};
    HexFallGame& game = match.GameAs<HexFallGame>();

    // The body has to be above a stone, because the result of At is used without a check.
    const HexTile& Under(const NorbleBody& body) const { return *game.Floor().At(body.Position); }
};

TEST_F(HexFall, AStoneSinksUnderACreatureThatStandsStill) {
    match.SkipCountdown();
    const HexTile& stone = Under(match.Body(0));
    // Each time lies 0.05 s before the next change, which comes every 1.5 s.
    const struct {
        float Until; // seconds since the start of play
        TileState State;
    } stages[] = {{1.45f, TileState::Solid}, {2.95f, TileState::Cracked}, {4.45f, TileState::Weak}};
    for (const auto& stage : stages) {
        // Running only the remaining time keeps small frame errors from adding up over the stages.
        match.Run(stage.Until - match.Round().PlayTime());
        EXPECT_EQ(stone.State, stage.State) << "after " << stage.Until << " s";
    }
    match.Run(5.35f - match.Round().PlayTime()); // the stone warns for 0.9 s before it sinks
    EXPECT_EQ(match.Round().AliveCount(), 2);
    match.Run(0.15f);
    EXPECT_EQ(match.Round().AliveCount(), 0);
    EXPECT_EQ(match.Round().Phase(), RoundPhase::Ending);
    EXPECT_EQ(match.Round().Winner(), &match.Body(1)) << "of two who fall together the later one wins";

    match.Run(14);
    EXPECT_EQ(stone.State, TileState::Solid) << "it rises again";
}

TEST_F(HexFall, AStoneCracksOnlyByStepsOnItsMiddleAfterAPause) {
    match.SkipCountdown();
    NorbleBody& body = match.Body(0);
    const Vec2 home = body.Position, next = game.Floor().At(home + Vec2(0, 1.8f))->Center;
    const HexTile& stone = *game.Floor().At(next);
    const auto stepTo = [&](Vec2 place, float seconds) {
        body.Position = place;
        match.Run(seconds);
    };
    // The limit lies between 0.64 and 0.66 from the middle of the stone.
    stepTo(next + Vec2(0.66f, 0), 0.1f);
    EXPECT_EQ(stone.State, TileState::Solid) << "he only brushed it";
    stepTo(next + Vec2(0.64f, 0), 0.1f);
    EXPECT_EQ(stone.State, TileState::Cracked);
    stepTo(home, 0.1f);
    stepTo(next, 0.1f);
    EXPECT_EQ(stone.State, TileState::Cracked) << "too soon";
    stepTo(home, 1.2f);
    stepTo(next, 0.1f);
    EXPECT_EQ(stone.State, TileState::Weak);
}

TEST_F(HexFall, TheWinnersStoneDoesNotSink) {
    match.SkipCountdown();
    const HexTile& stone = Under(match.Body(0));
    match.Run(5.2f);
    ASSERT_EQ(stone.State, TileState::Sinking) << "it warns already";
    // The rival is now far off the floor, so one frame ends the round while the winner's stone has
    // about 0.2 s left.
    match.Body(1).Position = {30, 0};
    match.Frame();
    ASSERT_EQ(match.Round().Winner(), &match.Body(0));
    ASSERT_TRUE(match.RunToResults());
    match.Run(5);
    EXPECT_TRUE(stone.IsSafe());
    EXPECT_TRUE(match.Body(0).Collides());
    EXPECT_EQ(match.Round().Eliminated(), NorbleList{&match.Body(1)});
}

TEST_F(HexFall, WhenTimeIsUpTheFloorSinksForGood) {
    game.Duration = 1;
    match.Round().StartRound();
    match.SkipCountdown();
    match.Run(4);
    EXPECT_EQ(match.Told.Said("hexfall.collapse"), 1);
    const auto sunk = [this] {
        const auto& stones = game.Floor().All();
        return std::count_if(stones.begin(), stones.end(), [](const HexTile& stone) { return !stone.IsSafe(); });
    };
    // One second of play leaves three seconds of collapse at one stone per 0.22 s, about 13.6
    // stones.
    EXPECT_NEAR(static_cast<double>(sunk()), 3 / 0.22, 2);
    match.Run(20);
    // The first count was at most 15, so more stones have sunk since and they do not rise again.
    EXPECT_GT(sunk(), 15);

    match.Round().StartRound();
    EXPECT_EQ(sunk(), 0);
}

TEST_F(HexFall, EveryCreatureStartsOnItsOwnStone) {
    for (int count = 2; count <= 12; ++count) {
        // Two bodies on one stone would leave the set smaller than count. An index of -1 means no
        // stone, and it needs its own check because it also counts as an entry.
        std::set<int> stones;
        for (int index = 0; index < count; ++index)
            stones.insert(game.Floor().IndexAt(game.GetSpawnPoint(index, count)));
        EXPECT_EQ(stones.size(), static_cast<std::size_t>(count));
        EXPECT_FALSE(stones.contains(-1));
    }
}
} // namespace
