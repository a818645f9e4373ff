/*
 * Checks a circle that gives points to the body nearest its middle and moves to new places during
 * the round. Tests set positions directly and run the match for times just before or after a point
 * is due, then read scores, the owner and recorded messages. Nobody is steered, so a body stays in
 * or out of the circle until a test moves it.
 */
#include "game/minigames/koth/KingHillGame.h"
#include "tests/game/support/MatchBench.h"

#include <gtest/gtest.h>

namespace {
// The first body belongs to the player. All bodies stand still outside the circle until a test moves them.
class KingHill : public testing::Test {
protected:
    MatchBench match{{.Mode = GameModeKind::KingOfHill, .Players = 3, .WithPlayer = true, .WithBots = false}};
    KingHillGame& game = match.GameAs<KingHillGame>();
    NorbleBody &player = match.Body(0), &other = match.Body(1);

    void SetUp() override { match.SkipCountdown(); }
};

TEST_F(KingHill, TheNearestBodyScoresAndRivalsSlowItDown) {
    // This is just inside the circle, whose limit lies between 2.34 and 2.36. Alone there, a body
    // earns one point a second.
    player.Position = {0, 2.34f};
    match.Run(2.05f);
    EXPECT_EQ(game.Score(player), 2);
    EXPECT_EQ(match.Told.Pops, (std::vector<std::string>{"+1", "+1"}));

    other.Position = {0, 0};
    // The player is still inside as a rival, so the point takes nearly three seconds instead of
    // one.
    match.Run(2.8f);
    EXPECT_EQ(game.Score(other), 0);
    match.Run(0.2f);
    EXPECT_EQ(game.Score(other), 1);
    EXPECT_EQ(game.Score(player), 2);
    EXPECT_EQ(game.Owner(), &other);

    other.Position = player.Position = {0, 2.36f}; // both are just outside the circle
    match.Frame();
    EXPECT_FALSE(game.Owner() && game.Contested());
}

TEST_F(KingHill, ATieIsDecidedByFractionsOfAPoint) {
    const Vec2 outside = player.Position;
    player.Position = {0, 0};
    // The player gets 2.2 s and the other body 2.7 s. Both show two points, but the other has the
    // larger fraction.
    match.Run(2.2f);
    player.Position = outside;
    other.Position = {0, 0};
    match.Run(2.7f);
    ASSERT_EQ(game.Score(player), game.Score(other));
    NorbleList ranking;
    game.BuildRanking(match.Norbles, {}, ranking);
    EXPECT_EQ(ranking.front(), &other) << "not by who sat down first";
}

TEST_F(KingHill, MessagesDoNotRepeatTooSoon) {
    const Vec2 outside = player.Position;
    const auto visit = [&](float pause) {
        player.Position = outside;
        match.Run(pause);
        player.Position = {0, 0};
        match.Run(0.1f);
    };
    // The second visit enters 1.1 s after the first message and stays silent; the third enters 4.2
    // s after it and is announced again.
    visit(0.1f);
    EXPECT_EQ(match.Told.Said("koth.yours"), 1);
    visit(1);
    EXPECT_EQ(match.Told.Said("koth.yours"), 1);
    visit(3);
    EXPECT_EQ(match.Told.Said("koth.yours"), 2);
}

TEST_F(KingHill, ABodyFallsPastTheEdgeAndReturnsInACorner) {
    const float edge = KingHillGame::IslandHalf.x;
    player.Position = {edge + 0.13f, 0};
    match.Run(0.1f);
    EXPECT_TRUE(player.Collides());
    player.Position.x = edge + 0.14f;
    match.Frame();
    EXPECT_EQ(player.State, NorbleState::Falling);
    match.Run(2.2f);
    EXPECT_FALSE(player.Collides());
    match.Run(0.3f);
    EXPECT_TRUE(player.Collides());
    // The smaller of the two distances is large only in a corner.
    EXPECT_GT(std::min(std::abs(player.Position.x), std::abs(player.Position.y)), 3.9f);
}

TEST_F(KingHill, TheCircleMovesFourTimesAndNobodyWinsOutsideIt) {
    int hops = 0, spot = game.Zone().Spot;
    while (match.Round().IsPlaying()) {
        match.Frame();
        if (game.Zone().Spot == spot) continue;
        spot = game.Zone().Spot;
        ++hops;
        EXPECT_NEAR(match.Round().PlayTime(), 16.0f * static_cast<float>(hops), 0.1f);
        for (NorbleBody* body : match.Norbles) body->Position = {0, 7}; // away from all places of the circle
    }
    EXPECT_EQ(hops, 4);
    EXPECT_EQ(match.Told.Said("koth.moving"), 5);
    EXPECT_EQ(match.Round().Ranking().size(), 3u);
    // Everybody is ranked, but without a single point there is no winner.
    EXPECT_TRUE(match.Round().Winners().empty());
}
} // namespace
