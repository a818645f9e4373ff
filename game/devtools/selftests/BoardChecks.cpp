/*
 * Reports match results to the server and checks that they reach the leaderboards. An online
 * result goes out as a raw request in the role of a game server and is then read back through the
 * game's own leaderboard code; a solo win goes through the game's service. It needs the friend's
 * token from CheckFriends and a server token that the API accepts.
 */
#include "game/backend/Backend.h"
#include "game/backend/BackendClock.h"
#include "game/backend/ILeaderboardService.h"
#include "game/backend/rest/ApiJson.h"
#include "game/devtools/selftests/BackendSelfTest.h"
#include "game/devtools/selftests/Until.h"
#include "game/menu/MainMenu.h"
#include "game/online/OnlineLeaderboards.h"
#include "game/social/leaderboards/LeaderboardPage.h"

#include <fmt/format.h>

// Checks the leaderboards: a game server reports a match with two players, then the player wins one against bots.
Task<> BackendSelfTest::CheckBoards() {
    // The report names its players by ticket, so both must fetch one with their own token first.
    const std::string mine = co_await Backend::Auth().GetMatchTicketAsync("");
    const ApiResult theirs = co_await Ask("POST", "/api/matches/ticket", JsonValue::Object(), friendly.Access);
    const JsonValue first = JsonValue::Object{{"ticket", mine}, {"placement", 1}};
    const JsonValue third = JsonValue::Object{{"ticket", ApiJson::String(theirs.Json, "ticket")}, {"placement", 3}};
    // The suffix gives the match a new id in each run. Just two of the 8 participants are listed,
    // so the expected count is 2.
    const JsonValue result = JsonValue::Object{{"matchId", fmt::format("e2e.{}.1", suffix)},
                                               {"serverId", "e2e"},
                                               {"mode", "sumo"},
                                               {"total", 8},
                                               {"players", JsonValue::List{first, third}}};
    // The same report is sent with a player's token first. The refusal must leave no trace, or the
    // real report below might not count both players.
    const ApiResult forged = co_await Ask("POST", "/api/matches/result", result, MyToken());
    Check(forged.Status == 401, fmt::format("boards: a player token cannot report online results ({})", forged.Status));
    const ApiResult told = co_await Ask("POST", "/api/matches/result", result, serverToken);
    Check(told.Ok && ApiJson::Int(told.Json, "counted") == 2,
          fmt::format("boards: the server report counted 2 players ({} {})", told.Status, told.Reason()));

    // Drops earlier board data, which would lack the match just reported.
    OnlineLeaderboards::Invalidate();
    const LeaderboardPageData week =
        co_await OnlineLeaderboards::FetchAsync(true, false, LeaderboardScope::Global, true);
    // Asks for at least 1, as the account may have older wins.
    Check(week.HasMe && week.Me.Score >= 1 && week.ResetsUtc > BackendClock::NowUtc(),
          fmt::format("boards: weekly online crown on the board (rank {})", week.Me.Rank));
    const LeaderboardPageData friends =
        co_await OnlineLeaderboards::FetchAsync(false, false, LeaderboardScope::Friends, true);
    Check(friends.HasMe, "boards: friends view");

    const SoloMatchResult solo = co_await Backend::Leaderboards().ReportSoloMatchAsync(
        {.Mode = "sumo", .Placement = 1, .Players = 8, .Seconds = 75});
    Check(solo.Counted && solo.Weekly > 0, "boards: a bot-match win counts on the solo board");

    const Ref page(MainMenu::Instance()->OpenPage<LeaderboardPage>());
    // The page may close while waiting, so the pointer is tested before use. The result is
    // ignored: after a timeout the picture shows whatever is there.
    co_await Until([page] { return page && page->Loaded(); }, 8);
    co_await RealSeconds(1.2f);
    co_await Picture("leaderboard");
    MainMenu::Instance()->ClosePage();
    co_await RealSeconds(0.5f);
}
