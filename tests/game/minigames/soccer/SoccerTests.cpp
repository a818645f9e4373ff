/*
 * Scores goals by placing the ball directly and running one frame, then checks points, player
 * statistics, sounds, restarts and the way a level match ends. The fixture's match starts after
 * its countdown, and the soccer game is reached by reference through that match. Touch and Shoot
 * stand in for real play: the first tells the world of a contact, the second puts a resting ball
 * somewhere. A test that needs a scorer has to call Touch before Shoot, because the goal is
 * credited by the touches that came before it.
 */
#include "game/minigames/soccer/SoccerGame.h"

#include "game/core/Pushable.h"
#include "game/player/progress/PlayerStats.h"
#include "tests/game/player/PlayerTest.h"
#include "tests/game/support/MatchBench.h"

namespace {
// Two teams of two at the start of play, whom nobody steers. The first two bodies play for blue; the first one is the
// player.
class Soccer : public PlayerTest {
protected:
    Soccer() { match.SkipCountdown(); }

    // Reports a contact without moving the body or the ball. An impact of 0 is mere leaning, while
    // the tests use 3 for a hard kick.
    void Touch(int body, float impact = 0) { match.World.PushableTouched(soccer.Ball(), match.Body(body), impact); }
    void Shoot(Vec2 place) {
        soccer.Ball().Place(place, Vec2(0.0f));
        match.Frame();
    }

    // Must stay declared before soccer, since members are initialized in this order and soccer
    // refers to the game inside match.
    MatchBench match{{.Mode = GameModeKind::Soccer, .Players = 4, .WithPlayer = true, .WithBots = false}};
    SoccerGame& soccer = match.GameAs<SoccerGame>();
};

TEST_F(Soccer, AGoalIsCelebratedThenEveryoneStartsAgain) {
    // Takes a body of the other team away from its place, so that the loop below can tell whether
    // it was put back.
    match.Body(2).Position = {5, -4};
    Touch(0, 3);
    Shoot({10.6f, 1});
    EXPECT_EQ(soccer.TeamScore(0), 1);
    EXPECT_EQ(soccer.Score(match.Body(0)), 1);
    EXPECT_EQ(PlayerStats::Get(Stat::Goals), 1);
    EXPECT_EQ(match.Told.Heard(SfxId::Goal), 1);

    match.Run(soccer.GoalPause + 0.1f);
    EXPECT_EQ(soccer.TeamScore(0), 1) << "the ball lay in the goal all the while";
    EXPECT_EQ(match.Told.Heard(SfxId::Whistle), 1);
    EXPECT_EQ(soccer.Ball().Position, Vec2(0.0f));
    for (int index = 0; index < 4; ++index) {
        EXPECT_EQ(match.Body(index).Position, soccer.GetSpawnPoint(index, 4));
        EXPECT_FALSE(match.Body(index).CanAct());
    }
    match.Run(soccer.KickoffFreeze);
    EXPECT_TRUE(match.Body(2).CanAct());
}

// The match goes on between the cases, so the expected scores are running totals. The ball at x
// 10.5 does not count yet, while the one at -10.6 lies just far enough in and gives red its point.
TEST_F(Soccer, OnlyABallFullyInTheGoalCounts) {
    struct {
        Vec2 Ball;
        int Blue, Red;
    } const cases[] = {{{10.5f, 0}, 0, 0}, {{9, 5}, 0, 0}, {{-10.6f, -1}, 0, 1}};
    for (const auto& each : cases) {
        Shoot(each.Ball);
        EXPECT_EQ(soccer.TeamScore(0), each.Blue) << "x " << each.Ball.x;
        EXPECT_EQ(soccer.TeamScore(1), each.Red) << "x " << each.Ball.x;
    }
}

TEST_F(Soccer, AnOwnGoalCountsOnlyForTheOtherTeam) {
    Touch(0, 3);
    Shoot({-10.6f, 0});
    EXPECT_EQ(soccer.TeamScore(1), 1);
    EXPECT_EQ(soccer.Score(match.Body(0)), 0);
    EXPECT_EQ(PlayerStats::Get(Stat::Goals), 0);
}

// Contacts without impact in successive frames extend the earlier touch, even when another body
// touches the ball in between. A hard contact or a pause of one second begins a new one.
TEST_F(Soccer, LeaningOnTheBallIsOneTouch) {
    for (int step = 0; step < 60; ++step) { // two creatures lean against the ball
        Touch(0);
        Touch(2);
        match.Frame();
    }
    EXPECT_EQ(soccer.Touches(match.Body(0)), 1);
    EXPECT_EQ(soccer.Touches(match.Body(2)), 1);
    Touch(2, 3);
    EXPECT_EQ(soccer.Touches(match.Body(2)), 2) << "a hard one counts again";
    match.Run(1);
    Touch(0);
    EXPECT_EQ(soccer.Touches(match.Body(0)), 2);
}

TEST_F(Soccer, TheNextGoalDecidesWhenTheScoreIsLevel) {
    match.Run(soccer.Duration + 10);
    ASSERT_TRUE(match.Round().IsPlaying());
    EXPECT_EQ(match.Told.Said("soccer.golden"), 1);
    EXPECT_NEAR(match.Told.Timer, soccer.OvertimeLength - 10, 0.1f);

    // The round ends between 1.9 and 2.1 seconds after the deciding goal. No kickoff follows,
    // hence no whistle.
    Shoot({-10.6f, 0});
    match.Run(1.9f);
    EXPECT_TRUE(match.Round().IsPlaying());
    match.Run(0.2f);
    EXPECT_FALSE(match.Round().IsPlaying());
    EXPECT_EQ(match.Told.Heard(SfxId::Whistle), 0);
    EXPECT_EQ(match.Round().Winners(), (NorbleList{&match.Body(2), &match.Body(3)}));
}

TEST_F(Soccer, WithoutAGoldenGoalNobodyWins) {
    match.Run(soccer.Duration + soccer.OvertimeLength + 0.1f);
    EXPECT_FALSE(match.Round().IsPlaying());
    EXPECT_TRUE(match.Round().Winners().empty());
    // A draw has no winners, yet the ranking still lists the four bodies.
    EXPECT_EQ(match.Round().Ranking().size(), 4u);
    EXPECT_EQ(match.Told.Said("results.draw"), 1);
}
} // namespace
