/*
 * Follows the island of a Sumo match through time: rings that sink on schedule, the shrinking
 * afterwards, the end of a round and the state sent to clients. Most matches have nobody steering,
 * so the bodies stay where a test puts them and the island alone decides what happens. Tests place
 * bodies on the middle to keep a round going, or far outside at x 30 to end it. The radius checks
 * rely on two values: CurrentRadius, where the stone ends now, and SafeRadius, where it will end
 * after the ring that is giving its warning.
 */
#include "game/minigames/sumo/SumoArena.h"
#include "game/net/NetCodec.h"
#include "tests/game/support/MatchBench.h"

#include <gtest/gtest.h>

namespace {
// A match in which nobody moves. Only the island changes.
MatchBench::Setup Still(int players) { return {.Players = players, .WithBots = false}; }

// The cast to a reference throws std::bad_cast if the match has another kind of arena, so a wrong
// setup fails at once.
SumoArena& Island(const MatchBench& match) { return dynamic_cast<SumoArena&>(*match.Game().Arena()); }

TEST(Sumo, TheIslandLosesARingEveryFifteenSecondsThenShrinks) {
    MatchBench match(Still(2));
    match.SkipCountdown();
    SumoArena& island = Island(match);
    for (NorbleBody* body : match.Norbles) body->Position *= 0.2f; // moves everybody to the very middle
    float at = 0;
    // Takes a time since the countdown instead of a duration. Times must therefore be passed in
    // rising order.
    const auto runTo = [&](float second) {
        match.Run(second - at);
        at = second;
    };
    for (int ring = 0; ring < 5; ++ring) {
        // The first ring sinks at 15 seconds and the fifth at 75. The warning starts 2.5 seconds
        // earlier, so for the first ring the checks lie at 12.4, 12.6 and 15.1 seconds.
        const float drop = 15.0f * static_cast<float>(ring + 1);
        runTo(drop - 2.6f);
        EXPECT_EQ(island.SafeRadius(), island.CurrentRadius());
        runTo(drop - 2.4f);
        EXPECT_EQ(island.CurrentRadius(), SumoArena::RingRadii[static_cast<std::size_t>(ring)]);
        EXPECT_EQ(island.SafeRadius(), SumoArena::RingRadii[static_cast<std::size_t>(ring) + 1]);
        // During the warning, the edge of the safe radius already no longer counts as ground,
        // although the outer ring still stands.
        EXPECT_FALSE(match.Game().IsGround({island.SafeRadius(), 0}));
        runTo(drop + 0.1f);
        EXPECT_EQ(island.CurrentRadius(), island.SafeRadius());
    }
    EXPECT_EQ(match.Told.Said("sumo.shrinking"), 5);
    EXPECT_EQ(match.Told.Heard(SfxId::RingDrop), 5);
    runTo(89.9f);
    EXPECT_EQ(island.CurrentRadius(), 2.6f);
    runTo(100);
    EXPECT_EQ(match.Told.Said("round.sudden_death"), 1);
    // Sudden death starts at 90 seconds and takes 0.12 off the radius per second, so 2.6 becomes
    // 1.4 after ten seconds.
    EXPECT_NEAR(island.CurrentRadius(), 2.6f - 10 * 0.12f, 0.01f);
    // Both bodies lose the ground in the same frame. The one that is eliminated last wins.
    match.Body(1).Position = -match.Body(0).Position;
    EXPECT_TRUE(match.RunToResults(60));
    EXPECT_EQ(match.Eliminations, 2);
    EXPECT_EQ(match.Round().Winner(), &match.Body(1));
}

TEST(Sumo, DropsTheRemainingRingsWhenTheTimeIsUp) {
    MatchBench match(Still(2));
    match.SkipCountdown();
    SumoArena& island = Island(match);
    // Time is declared up while all rings still stand. The rings then sink in quick succession,
    // the fifth about six seconds later.
    match.Game().OnTimeUp();
    for (NorbleBody* body : match.Norbles) body->Position *= 0.2f;
    match.Run(5.9f);
    EXPECT_EQ(island.OuterRing(), 4);
    match.Run(0.2f);
    EXPECT_EQ(island.OuterRing(), 5);
    for (NorbleBody* body : match.Norbles) body->Position = {30, 0}; // the rings sink although everybody is out
    match.Run(30);
    // At 0.12 per second, the last 2.6 are gone after about 22 seconds. The radius must stop at
    // exactly 0 and not become negative.
    EXPECT_EQ(island.CurrentRadius(), 0);
    EXPECT_EQ(match.Told.Heard(SfxId::RingDrop), 0); // this sound is only for rings that sink on schedule
}

TEST(Sumo, TheWinnerKeepsStandingInSuddenDeath) {
    MatchBench match(Still(2));
    match.SkipCountdown();
    match.Game().OnTimeUp();
    match.Run(1);
    match.Body(0).Position = {1, 0};
    match.Body(1).Position = {30, 0};
    ASSERT_TRUE(match.RunToResults(5));
    // Forty seconds are more than the island needs to vanish altogether, so the winner can only
    // keep standing if the sinking stops with the round.
    match.Run(40);
    EXPECT_TRUE(match.Body(0).Collides());
}

TEST(Sumo, ARingThatWasAboutToFallStaysCalmUnderTheWinner) {
    MatchBench match(Still(2));
    match.SkipCountdown();
    // At 13 seconds the first ring is giving its warning and would sink at 15. The end of the
    // round has to cancel that.
    match.Run(13);
    ASSERT_TRUE(Island(match).IsWarning());
    match.Body(1).Position = {30, 0};
    ASSERT_TRUE(match.RunToResults(5));
    EXPECT_FALSE(Island(match).IsWarning());
    EXPECT_EQ(Island(match).OuterRing(), 0);
}

TEST(Sumo, LetsABodyHangSlightlyOverTheEdge) {
    MatchBench match({.Players = 3, .WithPlayer = true, .WithBots = false});
    EXPECT_NEAR(match.Body(0).Position.y, -3.91f, 0.001f);
    match.SkipCountdown();
    // The centre of a body may pass the edge by 15 percent of its radius. With a radius of 0.5
    // that would be 0.075, so the limit would lie at 7.575. The two positions below are 0.01 on
    // either side of it.
    const float reach = match.Body(0).Radius * 0.15f;
    match.Body(0).Position = {0, 7.5f + reach - 0.01f};
    match.Frame();
    EXPECT_EQ(match.Eliminations, 0);
    match.Body(0).Position = {0, 7.5f + reach + 0.01f};
    match.Frame();
    EXPECT_EQ(match.Eliminations, 1);
    EXPECT_TRUE(match.Body(0).FallBehind);
    EXPECT_TRUE(match.Told.Eliminated); // from now on, the player only watches
    EXPECT_EQ(match.Told.Vibrations, std::vector<Haptics::Kind>{Haptics::Kind::Heavy});
}

TEST(Sumo, ALateClientCatchesUpAtOnce) {
    MatchBench match(Still(4));
    // Both the game and the round have to be marked as replicas, since this match plays the part
    // of a client.
    match.Game().Replica = match.Round().Replica = true;
    NetWriter state;
    // The fields must keep the order and sizes that NetWrite uses: one byte, two flags of a byte
    // each and a float, seven bytes together. The byte is the number of rings already gone.
    state.WriteByte(3);
    state.WriteBool(true);
    state.WriteBool(false);
    state.WriteFloat(58);
    NetReader reader(state.Bytes());
    match.Game().NetRead(reader);
    EXPECT_EQ(Island(match).OuterRing(), 3);
    EXPECT_TRUE(Island(match).IsWarning());
    // The sound is heard for each of the three missing rings, but the message appears only once.
    EXPECT_EQ(match.Told.Heard(SfxId::RingDrop), 3);
    EXPECT_EQ(match.Told.Said("sumo.shrinking"), 1);
    // The client's own state must have the same bytes.
    NetWriter own;
    match.Game().NetWrite(own);
    EXPECT_EQ(own.ToArray(), state.ToArray());
}
} // namespace
