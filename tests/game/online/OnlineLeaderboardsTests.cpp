/*
 * Checks when a leaderboard page comes from the cache and what a finished match sends. ReportMatch
 * returns nothing to wait for, so the tests look at the requests that the server has received.
 */
#include "game/online/OnlineLeaderboards.h"

#include "game/backend/ILeaderboardService.h"
#include "tests/game/online/OnlineGame.h"

TEST(OnlineLeaderboards, CacheAPageUntilAMatchCounts) {
    OnlineGame game(true);
    const auto asked = [&] { return game.Server.Received("GET /api/leaderboard*").size(); };
    const auto fetch = [&](bool force) {
        return game.Get(OnlineLeaderboards::FetchAsync(true, true, LeaderboardScope::Global, force));
    };
    OnlineLeaderboards::ReportMatch("sumo", 1, 8, 60, false); // not sent, because the game is not online yet
    game.Start();
    // The schedule is asked for at the end of the start, which also empties the cache.
    ASSERT_TRUE(game.Until([&] { return !game.Server.Received("GET /api/tournaments*").empty(); }));
    ASSERT_NE(OnlineServices::Account(), nullptr);
    fetch(false);
    fetch(false);
    // The second fetch is answered from the cache. Forcing it below asks the server again although
    // the page is still there.
    EXPECT_EQ(asked(), 1);
    fetch(true);
    EXPECT_EQ(asked(), 2);

    OnlineLeaderboards::ReportMatch("sumo", 1, 8, 60, true); // not sent: servers report their own matches
    // A match without a mode is not sent either, so the next call is the one that the count of 1
    // below stands for.
    OnlineLeaderboards::ReportMatch("", 1, 8, 60, false);
    OnlineLeaderboards::ReportMatch("sumo", 1, 8, 60, false);
    // The cached page has no rows. An unforced fetch can return some once the counted match has
    // emptied the cache, which is what ends this loop.
    ASSERT_TRUE(game.Until([&] { return !fetch(false).Rows.empty(); }));
    EXPECT_EQ(game.Server.Received("POST /api/matches/solo").size(), 1);
    const LeaderboardEntry mine = OnlineLeaderboards::ToEntry(fetch(false).Rows.front());
    EXPECT_TRUE(mine.IsPlayer);
    EXPECT_EQ(mine.Name, "Deniz");
}

TEST(OnlineLeaderboards, CorrectImpossibleResults) {
    OnlineGame game(true);
    game.Start();
    struct Case {
        int Placement, Players;
        float Seconds;
        const char* Sent;
    };
    // Players are kept within 2 to 12, the placement within 1 to the number of players, and the
    // seconds within 15 to 3600. Seconds are rounded with halves going to the even number, so 60.5
    // gives 60 and 61.5 gives 62.
    const Case cases[] = {
        {0, 8, 7.4f, R"("placement":1,"players":8,"seconds":15)"},
        {9, 8, 60.5f, R"("placement":8,"players":8,"seconds":60)"},
        {1, 1, 61.5f, R"("placement":1,"players":2,"seconds":62)"},
        {3, 15, 4000, R"("placement":3,"players":12,"seconds":3600)"},
    };
    for (const Case& one : cases) {
        // Requests of earlier cases stay in the list, so the last body belongs to this case once
        // the count has grown.
        const std::size_t before = game.Server.Received("POST /api/matches/solo").size();
        OnlineLeaderboards::ReportMatch("sumo", one.Placement, one.Players, one.Seconds, false);
        ASSERT_TRUE(game.Until([&] { return game.Server.Received("POST /api/matches/solo").size() > before; }));
        const std::string body = game.Server.Received("POST /api/matches/solo").back().Body;
        EXPECT_NE(body.find(one.Sent), std::string::npos) << body;
    }
}
