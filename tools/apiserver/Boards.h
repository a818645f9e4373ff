#pragma once

#include "tools/apiserver/Router.h"

#include <set>

namespace Served {
class World;

// Who won how often: against bots and against others, this week and ever.
class Boards {
public:
    explicit Boards(World& whole) : world(whole) {}
    void AddRoutes(Router& router);
    void Forget(std::string_view accountId);

private:
    struct Standing {
        std::string Account;
        int Wins;
        std::int64_t At; // of the last win; who was there first stands above
    };
    struct Board {
        std::int64_t Week = 0;             // the one it counts, if it counts weeks
        std::vector<Standing> Standings{}; // the best first
    };

    Board& Find(const std::string& name);                                     // refuses unknown ones
    int Win(const std::string& name, const std::string& accountId, int wins); // how many there are now
    JsonValue::Object Page(const Call& call);
    JsonValue::Object ReportSolo(const Call& call);
    JsonValue::Object ReportMatch(const Call& call);

    World& world;
    std::map<std::string, Board> boards{
        {"wins_weekly", {}}, {"wins_total", {}}, {"solo_weekly", {}}, {"solo_total", {}}};
    std::set<std::pair<std::string, std::string>> counted; // match and account
};
} // namespace Served
