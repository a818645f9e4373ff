/*
 * Checks how the schedule of tournaments is read, refreshed and used for sending a result. Two
 * tests give the feed literal answers through FakeApi, where a request is answered during a step.
 * The last one plays through a tournament on the test server: the schedule is loaded, the time
 * moves to the next start, and a result counts after TournamentStarted has been called.
 */
#include "game/online/TournamentFeed.h"

#include "game/player/ModeCatalog.h"
#include "tests/game/backend/FakeApi.h"
#include "tests/game/online/OnlineGame.h"

#include <gtest/gtest.h>

namespace {
constexpr const char* Route = "GET /api/tournaments/schedule";

void Refresh(FakeApi& api, const std::string& schedule) {
    // The answer has to be in place before the request goes out, and the step afterwards delivers
    // it.
    api.Say(Route, schedule);
    TournamentFeed::Refresh(true);
    FakeApi::Step();
}
} // namespace

TEST(TournamentFeed, ReadsTheCurrentAndTheNextTournament) {
    FakeApi api;
    EXPECT_EQ(TournamentFeed::Upcoming(), nullptr);
    Refresh(api, "{}");
    // An empty answer counts as loaded, although there is no tournament to offer.
    EXPECT_TRUE(TournamentFeed::Loaded());
    EXPECT_FALSE(TournamentFeed::Available());

    // A number may also come as text, as in "3600". The negative prize becomes 0, and 20 players
    // are lowered to 12.
    Refresh(api, R"({"current":{"id":"a","state":"live","startsIn":-600,"endsIn":1200},
        "next":{"id":"b","startsIn":"3600"},"prize":{"kristal":60,"damla":-5},"players":20,"windowMin":2})");
    EXPECT_TRUE(TournamentFeed::IsLive());
    EXPECT_EQ(TournamentFeed::Upcoming()->Id, "a");
    // The answer gives seconds from now and the feed keeps points in time, so a little may have
    // passed already.
    EXPECT_NEAR(TournamentFeed::Upcoming()->EndsIn(), 1200, 2);
    // A reference, so the check after the next answer reads the new schedule through it.
    const TournamentSchedule& schedule = TournamentFeed::Schedule();
    // The next tournament comes without an end and gets the length of the current one: from -600
    // to 1200 are 1800 seconds, or 30 minutes.
    EXPECT_EQ(schedule.Next.EndsAt - schedule.Next.StartsAt, 30 * 60);
    EXPECT_EQ(schedule.PrizeKristal, 60);
    EXPECT_EQ(schedule.PrizeDamla, 0);
    EXPECT_EQ(schedule.Players, 12);

    // The current tournament is still called live, but it ended a second ago, so the feed moves on
    // to the next one.
    Refresh(api, R"({"current":{"id":"a","state":"live","endsIn":-1},"next":{"id":"b","startsIn":3600}})");
    EXPECT_FALSE(TournamentFeed::IsLive());
    EXPECT_EQ(TournamentFeed::Upcoming()->Id, "b");
    // The length from the last answer, but at least 5 minutes.
    EXPECT_EQ(schedule.Next.EndsAt - schedule.Next.StartsAt, 5 * 60);
}

TEST(TournamentFeed, RefreshesOnceAMinuteAndKeepsItsDataOnErrors) {
    FakeApi api;
    Refresh(api, R"({"next":{"id":"b","startsIn":3600}})");
    // Not forced and less than a minute after the last request, so nothing is sent. Forcing it
    // below skips this wait.
    TournamentFeed::Refresh(false);
    EXPECT_EQ(api.Count(Route), 1);
    api.Say(Route, R"({"reason":"busy"})", 429);
    TournamentFeed::Refresh(true);
    FakeApi::Step();
    EXPECT_EQ(api.Count(Route), 2);
    ASSERT_TRUE(TournamentFeed::Upcoming());
    EXPECT_EQ(TournamentFeed::Upcoming()->Id, "b");
}

TEST(TournamentFeed, SendsOneResultForTheTournamentThatWasLive) {
    OnlineGame game(true);
    game.Start();
    ASSERT_TRUE(game.Until(&TournamentFeed::Loaded));
    // At some times of day, another tournament is still live.
    const std::string next = TournamentFeed::Schedule().Next.Id;
    // Until just after its start.
    game.Server.PassTime(static_cast<double>(TournamentFeed::Schedule().Next.StartsIn() + 5));
    const auto refresh = [&] {
        TournamentFeed::Refresh(true);
        // The id is compared too, because IsLive() could still mean the tournament from before the
        // time was moved.
        return TournamentFeed::IsLive() && TournamentFeed::Upcoming()->Id == next;
    };
    const TournamentOutcome outcome{.Placement = 1, .Rounds = 2, .Games = {GameModeKind::Sumo, GameModeKind::Race}};
    TournamentFeed::TournamentFinished(outcome); // ignored, because no tournament was started
    ASSERT_TRUE(game.Until(refresh));
    TournamentFeed::TournamentStarted();
    TournamentFeed::TournamentFinished(outcome);
    // The first result uses up the started tournament, so this one is ignored and a single request
    // arrives.
    TournamentFeed::TournamentFinished(outcome);
    EXPECT_TRUE(game.Until([] { return TournamentFeed::LastRank() == 1; }));
    const std::vector<ApiRequest> posts = game.Server.Received("POST /api/tournaments/*");
    ASSERT_EQ(posts.size(), 1);
    EXPECT_NE(posts.front().Body.find(R"("modes":["Sumo","Race"])"), std::string::npos) << posts.front().Body;
}
