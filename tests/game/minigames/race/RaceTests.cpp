/*
 * Checks a race along a track with checkpoints, gates and boulders, and the rules that end it.
 * Tests put racers straight at a place and run one frame, so the game notices checkpoints, falls
 * and finishes at once. They then run the match and read progress, ranking and the state of the
 * track. Racers stand still unless a test gives them input, so the order of the Put calls decides
 * who finishes first.
 */
#include "game/minigames/race/RaceGame.h"

#include "game/core/Plane.h"
#include "game/core/Pushable.h"
#include "game/minigames/race/RaceTrack.h"
#include "game/player/progress/PlayerStats.h"
#include "game/ui/text/Loc.h"
#include "tests/game/player/PlayerTest.h"
#include "tests/game/support/MatchBench.h"

#include <algorithm>

namespace {
// Four racers at the start of play, whom nobody steers. The first one is the player.
class Race : public PlayerTest {
protected:
    // The members below are already built when this body runs, in the order they are declared: the
    // match, then the game inside it, then its track.
    Race() { match.SkipCountdown(); }

    void Put(int body, Vec2 place) {
        match.Body(body).Position = place;
        match.Body(body).Velocity = Vec2(0.0f);
        match.Frame();
    }
    void PutThrough(int body) { Put(body, {0, RaceTrack::FinishY + 0.1f}); }

    MatchBench match{{.Mode = GameModeKind::Race, .Players = 4, .WithPlayer = true, .WithBots = false}};
    RaceGame& race = match.GameAs<RaceGame>();
    RaceTrack& track = race.Track();
};

TEST(RaceStart, HasRoomForTwelve) {
    MatchBench match({.Mode = GameModeKind::Race, .Players = 12, .WithBots = false});
    std::vector<Vec2> places;
    // The places are noted before play starts and compared exactly afterwards, so even a small
    // push would show.
    for (const NorbleBody* norble : match.Norbles) places.push_back(norble->Position);
    match.SkipCountdown();
    match.Run(1);
    EXPECT_EQ(match.Falls, 0);
    for (int index = 0; index < 12; ++index) // nor does anyone push another away
        EXPECT_EQ(match.Body(index).Position, places[static_cast<std::size_t>(index)]) << index;
}

TEST_F(Race, ContinuesFromTheLastCheckpoint) {
    // One jump passes two checkpoints, and each gives its own pop.
    Put(0, {0, 40});
    EXPECT_EQ(race.CheckpointOf(match.Body(0)), 2);
    EXPECT_EQ(match.Told.Pops.size(), 2u);
    const float progress = race.Progress(match.Body(0));

    Put(0, {8, 30}); // the racer falls into the water
    EXPECT_FALSE(match.Body(0).Collides());
    match.Run(2);
    ASSERT_TRUE(match.Body(0).Collides());
    EXPECT_LT(Plane::Distance(match.Body(0).Position, {0, 38}), 2);
    // The racer is back near 38 after having reached 40, so progress keeps the farthest point.
    EXPECT_EQ(race.Progress(match.Body(0)), progress);
}

TEST_F(Race, TheFirstFinisherStartsATimeLimit) {
    PutThrough(1);
    EXPECT_EQ(match.Told.Said("race.hurry"), 1);
    EXPECT_NEAR(match.Told.Timer, race.HurryTime, 0.1f);
    PutThrough(0);
    EXPECT_EQ(PlayerStats::Get(Stat::RaceFinish), 1);
    EXPECT_EQ(race.ScoreText(match.Body(0)), Loc::Ordinal(2));
    // Racers who have not finished are ranked by how far they got, so body 3 comes before body 2,
    // who never left the start.
    Put(3, {0, 50});

    match.Run(race.HurryTime - 0.2f);
    EXPECT_TRUE(match.Round().IsPlaying());
    match.Run(0.4f);
    EXPECT_FALSE(match.Round().IsPlaying());
    EXPECT_EQ(match.Round().Ranking(), (NorbleList{&match.Body(1), &match.Body(0), &match.Body(3), &match.Body(2)}));
    EXPECT_EQ(match.Round().Winner(), &match.Body(1));
}

TEST_F(Race, WaitsForEveryoneWhoIsStillRacing) {
    PutThrough(1);
    // Leaving costs the win even after finishing first: body 1 ends behind both finishers who
    // stayed, but ahead of body 3, who left later without finishing.
    match.Round().Forfeit(&match.Body(1)); // the winner leaves the match
    PutThrough(2);
    match.Run(1);
    ASSERT_TRUE(match.Round().IsPlaying()) << "two are through, but two still race";
    PutThrough(0);
    match.Run(1);
    ASSERT_TRUE(match.Round().IsPlaying());

    match.Round().Forfeit(&match.Body(3)); // the last racer gives up, so nobody is left to wait for
    match.Frame();
    EXPECT_FALSE(match.Round().IsPlaying());
    EXPECT_EQ(match.Round().Winners(), NorbleList{&match.Body(2)});
    EXPECT_EQ(match.Round().Ranking(), (NorbleList{&match.Body(2), &match.Body(0), &match.Body(1), &match.Body(3)}));
}

TEST_F(Race, AGateHasASlitForThinBodiesAndADoorForAll) {
    // Each case sets the track time again, because running the match moves it on. At time 0 the
    // run of 1.2 s ends before the door closes at 1.6.
    const RaceTrack::Gate& gate = track.Gates()[0];
    struct {
        const char* Who;
        float X;
        bool Thin;
        float Time; // time of the track; the first door is open until 1.6
        bool Passes;
    } const cases[] = {{"thin in the slit", gate.SlitX(), true, 1.7f, true},
                       {"wide in the slit", gate.SlitX(), false, 1.7f, false},
                       {"in the open door", gate.DoorX(), false, 0, true},
                       {"at the closed door", gate.DoorX(), false, 1.7f, false}};
    NorbleBody& norble = match.Body(0);
    for (const auto& each : cases) {
        track.Time = each.Time;
        norble.WantsThin = each.Thin;
        norble.MoveInput = {0, 1};
        Put(0, {each.X, gate.Y - 1.2f});
        match.Run(1.2f);
        // A racer starts 1.2 before the gate and has to be more than 1 beyond it to count as
        // through.
        EXPECT_EQ(norble.Position.y > gate.Y + 1, each.Passes) << each.Who;
    }
}

TEST_F(Race, BouldersAreAnnouncedRollAndSink) {
    const auto& boulders = track.Boulders();
    const auto announced = [&] {
        return std::find_if(boulders.begin(), boulders.end(), [](auto& boulder) { return boulder.Warning > 0; });
    };
    ASSERT_EQ(announced(), boulders.end());
    match.Run(1.6f);
    // The iterator is kept, so the checks below follow this same boulder after its warning has
    // ended.
    const auto boulder = announced();
    ASSERT_NE(boulder, boulders.end());
    const Vec2 middle(0, boulder->Lane);
    EXPECT_TRUE(track.BoulderThreat(middle, 0.1f));

    match.Run(0.9f);
    ASSERT_TRUE(boulder->Ball->Active);
    // Multiplying by Side makes the check work from either side: positive is the side it comes
    // from, negative the far one.
    EXPECT_GT(boulder->Ball->Position.x * boulder->Side, 3);
    EXPECT_TRUE(track.BoulderThreat(middle, 0.8f));
    match.Run(1.5f);
    EXPECT_FALSE(boulder->Ball->Active); // the boulder has rolled over the far edge
    EXPECT_LT(boulder->Ball->Position.x * boulder->Side, -5);
}

TEST_F(Race, BouldersTurnBackBeforeTheFinish) {
    Pushable& ball = *track.Boulders().front().Ball;
    ball.Place({0, 89}, {0, 20});
    // Checking every 0.1 s also catches a ball that gets too near the finish and then turns back.
    for (float passed = 0; passed < 1; passed += 0.1f) {
        match.Run(0.1f);
        EXPECT_LT(ball.Position.y, RaceTrack::FinishY - 2) << passed;
    }
    EXPECT_LT(ball.Velocity.y, 0);
}

TEST_F(Race, ABoulderSinksOnClientsToo) { // the host's message about it may come late
    // Both flags are needed to make the match act as a client.
    match.Game().Replica = match.Round().Replica = true;
    Pushable& ball = *track.Boulders().front().Ball;
    // The ball is near the edge and rolls outwards, so it has to start falling within one frame,
    // without any message from the host.
    ball.Place({5.4f, 80}, {7, 0});
    match.Frame();
    EXPECT_TRUE(ball.Falling());
}
} // namespace
