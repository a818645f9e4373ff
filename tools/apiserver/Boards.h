#pragma once

#include "tools/apiserver/Router.h"

#include <set>

namespace Served {
class World;

// The leaderboards: number of wins against bots and against other players, this week and in total.
class Boards {
public:
    explicit Boards(World& whole) : world(whole) {}
    void AddRoutes(Router& router);
    void Forget(std::string_view accountId);

private:
    struct Standing {
        std::string Account;
        int Wins;
        std::int64_t At; // time of the last win; on a tie, the earlier one ranks higher
    };
    struct Board {
        std::int64_t Week = 0;             // the current week, on weekly boards
        std::vector<Standing> Standings{}; // best first
    };

    Board& Find(const std::string& name); // throws a Refusal if there is no such board
    int Win(const std::string& name, const std::string& accountId, int wins); // adds wins and returns the new total
    JsonValue::Object Page(const Call& call);
    JsonValue::Object ReportSolo(const Call& call);
    JsonValue::Object ReportMatch(const Call& call);

    World& world;
    std::map<std::string, Board> boards{
        {"wins_weekly", {}}, {"wins_total", {}}, {"solo_weekly", {}}, {"solo_total", {}}};
    std::set<std::pair<std::string, std::string>> counted; // results that have been counted: match and account id
};
} // namespace Served
