/*
 * Keeps the leaderboards and counts wins for them. ReportSolo and ReportMatch add results through
 * Win, which keeps each board sorted from most to fewest wins, so that Page can use a row's
 * position as its rank. Win and Page get their board from Find, which empties a weekly board when
 * a new week has begun. No timer is needed for this, as the first access in the new week does it.
 */
#include "tools/apiserver/Boards.h"

#include "engine/base/Parse.h"
#include "tools/apiserver/World.h"

#include <algorithm>

using namespace Served;

namespace {
constexpr std::int64_t Week = 7 * 86'400'000LL;        // milliseconds
constexpr std::int64_t FirstMonday = 4 * 86'400'000LL; // 1970 began on a Thursday

// Counts weeks from Monday, 5 January 1970, 0:00 UTC. Sunday the 11th is 6 days later and still in
// week 0, Monday the 12th is 7 days later and in week 1.
std::int64_t WeekOf(std::int64_t time) { return (time - FirstMonday) / Week; }
bool IsWeekly(std::string_view board) { return board.ends_with("_weekly"); }
} // namespace

void Boards::AddRoutes(Router& router) {
    router.On("GET /api/leaderboards/*", [this](const Call& call) { return Page(call); });
    router.On("POST /api/matches/solo", [this](const Call& call) { return ReportSolo(call); });
    router.On("POST /api/matches/result", [this](const Call& call) { return ReportMatch(call); });
}

Boards::Board& Boards::Find(const std::string& name) {
    const auto found = boards.find(name);
    if (found == boards.end()) throw Refusal{404, "no_such_board"};
    Board& board = found->second;
    // Also drops all standings of the old week. Boards for all time are never reset, whatever
    // their Week says.
    if (const std::int64_t week = WeekOf(world.Now()); IsWeekly(name) && board.Week != week) board = {week};
    return board;
}

// Returns the player's wins after the change. With 0 wins it only reads, so a player who has never
// won gets no row.
int Boards::Win(const std::string& name, const std::string& accountId, int wins) {
    std::vector<Standing>& standings = Find(name).Standings;
    const auto known = std::ranges::find(standings, accountId, &Standing::Account);
    const int before = known == standings.end() ? 0 : known->Wins;
    if (wins == 0) return before;
    // Taken out and inserted again to keep the order. The old count was read before, as erasing
    // ends the iterator.
    if (known != standings.end()) standings.erase(known);
    // The new row goes behind those with equal wins, so whoever reached a number first stays
    // ahead. With 5, 4 and 4 on the board, a player who rises from 3 to 4 comes last.
    const auto place = std::ranges::find_if(standings, [&](const Standing& one) { return one.Wins < before + wins; });
    standings.insert(place, {accountId, before + wins, world.Now()});
    return before + wins;
}

void Boards::Forget(std::string_view accountId) {
    for (auto& [name, board] : boards)
        std::erase_if(board.Standings, [&](const Standing& one) { return one.Account == accountId; });
}

JsonValue::Object Boards::Page(const Call& call) {
    const Account& me = world.Accounts.Require(call);
    const auto option = [&](const char* name, const char* usual) {
        const auto given = call.Query.find(name);
        return given == call.Query.end() ? usual : given->second;
    };
    const std::string scope = option("scope", "global");
    // Text that is not a number becomes 0 and is refused with the limits out of range.
    const int limit = Parse::Int(option("limit", "30")).value_or(0);
    if (limit < 1 || limit > 100) throw Refusal{400, "bad_limit"};
    if (scope != "global" && scope != "around" && scope != "friends") throw Refusal{400, "bad_scope"};

    // A copy, since the friends filter removes rows. Ranks and total then count among the friends
    // and the player alone.
    std::vector<Standing> standings = Find(call.Names[0]).Standings;
    if (scope == "friends")
        std::erase_if(standings, [&](const Standing& one) {
            return one.Account != me.Id && !world.Friends.AreFriends(one.Account, me.Id);
        });
    const int total = static_cast<int>(standings.size());
    // Equals total if the player is not on the board.
    const int mine = static_cast<int>(std::ranges::find(standings, me.Id, &Standing::Account) - standings.begin());
    // Puts the player in the middle, but keeps the page full at both ends. With 100 rows and a
    // limit of 30, index 49 starts at 34; index 95 would start at 80 and is moved back to 70. A
    // player without a row sees the end of the board.
    const int first = scope == "around" ? std::clamp(mine - limit / 2, 0, std::max(total - limit, 0)) : 0;

    JsonValue::List rows;
    for (int place = first; place < std::min(first + limit, total); ++place) {
        // Every standing must have an existing account, which is why Forget has to run when one is
        // deleted.
        const Account& player = *world.Accounts.Find(standings[place].Account);
        rows.emplace_back(JsonValue::Object{{"rank", place + 1},
                                            {"id", player.Id},
                                            {"name", player.Name},
                                            {"score", standings[place].Wins},
                                            {"look", player.Activity},
                                            {"isMe", place == mine}});
    }
    JsonValue::Object page{{"total", total}, {"rows", std::move(rows)}};
    // Sent only if the player has a row that is not on this page.
    if (mine < total && (mine < first || mine >= first + limit))
        page.emplace_back("me", JsonValue::Object{{"rank", mine + 1}, {"score", standings[mine].Wins}});
    page.emplace_back("period", IsWeekly(call.Names[0]) ? "week" : "all");
    // The start of the next week, when Find will empty the board.
    if (IsWeekly(call.Names[0])) page.emplace_back("resetsAt", IsoTime(FirstMonday + (WeekOf(world.Now()) + 1) * Week));
    return page;
}

JsonValue::Object Boards::ReportSolo(const Call& call) {
    const Account& me = world.Accounts.Require(call);
    RequiredText(call.Body, "mode");
    const int placement = call.Body["placement"].Int(), players = call.Body["players"].Int();
    if (placement < 1 || placement > players) throw Refusal{400, "bad_placement"};
    const bool won = placement == 1;
    // A win adds 1 and anything else adds 0, so a lost game still returns the current counts.
    return {{"counted", won}, {"weekly", Win("solo_weekly", me.Id, won)}, {"total", Win("solo_total", me.Id, won)}};
}

// A match result from a game server. A player's ticket may be used in several matches, but counts once in each.
JsonValue::Object Boards::ReportMatch(const Call& call) {
    world.RequireServer(call);
    const std::string match = RequiredText(call.Body, "matchId"), roomMatch = call.Body["roomMatch"].Text();
    RequiredText(call.Body, "serverId");
    RequiredText(call.Body, "mode");
    int players = 0;
    for (const JsonValue& player : call.Body["players"].Items()) {
        const Account* account = world.Accounts.OfTicket(RequiredText(player, "ticket"), roomMatch);
        // The pair is stored on first sight, so a result that is sent twice adds nothing the
        // second time. Players with an unsuitable ticket are skipped and the others still count.
        if (!account || !counted.emplace(match, account->Id).second) continue;
        const bool won = player["placement"].Int() == 1;
        Win("wins_weekly", account->Id, won);
        Win("wins_total", account->Id, won);
        ++players;
    }
    // The number of players newly accepted, winners or not.
    return {{"counted", players}};
}
