/*
 * Fetches leaderboard pages and reports solo match results, in requests with the account's token.
 * GetPageAsync turns the answer into rows and picks out the player's own entry, from the rows if
 * it is there and otherwise from a separate object. A failed request throws in ApiErrors::Ensure
 * before anything is converted.
 */
#include "game/backend/rest/ApiLeaderboards.h"

#include "game/backend/BackendClock.h"
#include "game/backend/rest/ApiErrors.h"
#include "game/backend/rest/ApiJson.h"
#include "game/backend/rest/ApiSession.h"

#include <algorithm>
#include <fmt/format.h>

namespace {
constexpr int LongestPage = 100; // most leaderboard rows in one request

// A scope other than Around and Friends is requested as "global".
std::string_view Word(LeaderboardScope scope) {
    if (scope == LeaderboardScope::Around) return "around";
    return scope == LeaderboardScope::Friends ? "friends" : "global";
}

LeaderboardRow Row(const JsonValue& row) {
    return {
        .Rank = ApiJson::Int(row, "rank"),
        .PlayerId = ApiJson::String(row, "id"),
        .Name = ApiJson::String(row, "name"),
        .Score = ApiJson::Number(row, "score"),
        .Metadata = ApiJson::String(row, "look", "{}"),
        .IsMe = ApiJson::Bool(row, "isMe"),
    };
}
} // namespace

Task<LeaderboardPageData> ApiLeaderboards::GetPageAsync(std::string boardId, int limit, LeaderboardScope scope) {
    // The path is built before `boardId` is moved into the page. The limit is held between 1 and
    // LongestPage: 0 becomes 1, and 500 becomes 100.
    const std::string path = fmt::format("/api/leaderboards/{}?scope={}&limit={}", ApiClient::Escape(boardId),
                                         Word(scope), std::clamp(limit, 1, LongestPage));
    const ApiResult result = co_await ApiClient::SendAuthedAsync("GET", path, {}, {}, 10);
    ApiErrors::Ensure(result, "leaderboard");
    LeaderboardPageData page{
        .BoardId = std::move(boardId),
        .Scope = scope,
        .Period = ApiJson::String(result.Json, "period"),
        .ResetsUtc = ApiErrors::Utc(ApiJson::String(result.Json, "resetsAt")),
        .Total = ApiJson::Int(result.Json, "total"),
        .FetchedUtc = BackendClock::NowUtc(),
    };
    for (const JsonValue& row : ApiJson::Rows(result.Json, "rows")) {
        if (!row.IsObject()) continue;
        page.Rows.push_back(Row(row));
        if (!page.Rows.back().IsMe) continue;
        page.HasMe = true;
        // This must be a copy, because a later push_back can move the rows in memory.
        page.Me = page.Rows.back();
    }
    // If the player's rank is below the rows on this page, the server sends it separately.
    if (const JsonValue& me = ApiJson::Object(result.Json, "me"); me.IsObject() && !page.HasMe) {
        page.HasMe = true;
        page.Me = {
            .Rank = ApiJson::Int(me, "rank"), .Score = ApiJson::Number(me, "score"), .Metadata = "{}", .IsMe = true};
        // Only rank and score are read from the separate object, so id and name come from the
        // session. They stay empty if it has no account.
        if (const AccountInfo* account = session.Account()) {
            page.Me.PlayerId = account->PlayerId;
            page.Me.Name = account->PlayerName;
        }
    }
    co_return page;
}

Task<SoloMatchResult> ApiLeaderboards::ReportSoloMatchAsync(SoloMatchReport report) {
    const JsonValue body = JsonValue::Object{{"mode", report.Mode},
                                             {"placement", report.Placement},
                                             {"players", report.Players},
                                             {"seconds", report.Seconds}};
    const ApiResult result =
        co_await ApiClient::SendAuthedAsync("POST", "/api/matches/solo", ApiJson::Write(body), {}, 8);
    ApiErrors::Ensure(result, "solo result");
    // Ensure has checked that the answer is an object, but members can still be missing: then
    // Counted is false and the numbers are 0.
    co_return SoloMatchResult{
        .Counted = ApiJson::Bool(result.Json, "counted"),
        .Weekly = ApiJson::Int(result.Json, "weekly"),
        .Total = ApiJson::Int(result.Json, "total"),
    };
}
