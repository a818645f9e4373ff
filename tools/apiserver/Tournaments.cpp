/*
 * Runs the online tournaments from the clock alone: a slot opens every 180 minutes, and no slot is
 * stored. Both handlers round the current time down to the latest opening, so the id of the
 * schedule's current slot is the one that a result must name. Results go into one table in memory,
 * which keeps an account's best placement in each tournament.
 */
#include "tools/apiserver/Tournaments.h"

#include "engine/base/Parse.h"
#include "tools/apiserver/World.h"

#include <algorithm>
#include <fmt/format.h>

using namespace Served;

namespace {
constexpr int EveryMinutes = 180, OpenMinutes = 30, Players = 8, PrizeKristal = 60, PrizeDamla = 1800;
constexpr std::int64_t Minute = 60'000; // milliseconds
constexpr std::int64_t Every = EveryMinutes * Minute, Open = OpenMinutes * Minute;
// Together with Open, this accepts results for 60 minutes after the opening. The sum must stay
// below Every, since Post knows only the latest slot.
constexpr std::int64_t Longest = 30 * Minute; // time to finish a tournament that was entered in time

// A tournament's id contains its opening time, in seconds since 1970.
std::string NameOf(std::int64_t opens) { return fmt::format("t{}", opens / 1000); }

// Ten minutes after the opening, startsIn is -600 and endsIn is 1200.
JsonValue::Object Slot(std::int64_t opens, std::int64_t now) {
    return {{"id", NameOf(opens)},
            {"startsIn", (opens - now) / 1000},
            {"endsIn", (opens + Open - now) / 1000},
            {"state", opens <= now ? "live" : "upcoming"}};
}
} // namespace

void Tournaments::AddRoutes(Router& router) {
    router.On("GET /api/tournaments/schedule", [this](const Call&) { return Schedule(); });
    router.On("POST /api/tournaments/*/results", [this](const Call& call) { return Post(call); });
}

void Tournaments::Forget(std::string_view accountId) {
    for (auto& [name, players] : placements)
        if (const auto found = players.find(accountId); found != players.end()) players.erase(found);
}

JsonValue::Object Tournaments::Schedule() const {
    // At 04:10 UTC, last is 03:00 and the next slot opens at 06:00.
    const std::int64_t now = world.Now(), last = now - now % Every;
    JsonValue::Object schedule{{"next", Slot(last + Every, now)},
                               {"prize", JsonValue::Object{{"kristal", PrizeKristal}, {"damla", PrizeDamla}}},
                               {"everyMin", EveryMinutes},
                               {"windowMin", OpenMinutes},
                               {"players", Players}};
    if (now < last + Open) schedule.emplace_back("current", Slot(last, now));
    return schedule;
}

JsonValue::Object Tournaments::Post(const Call& call) {
    const std::string& me = world.Accounts.Require(call).Id;
    const std::int64_t now = world.Now(), last = now - now % Every;
    if (call.Names[0] != NameOf(last)) throw Refusal{404, "no_such_tournament"};
    if (now >= last + Open + Longest) throw Refusal{409, "tournament_over"};
    const int placement = call.Body["placement"].Int();
    if (placement < 1 || placement > Players) throw Refusal{400, "bad_placement"};
    if (!call.Body["modes"].IsList() || !call.Body["champion"].IsBool()) throw Refusal{400, "bad_result"};

    auto& players = placements[call.Names[0]];
    // An account that posts 5, then 2, then 4 keeps 2.
    int& best = players.try_emplace(me, placement).first->second;
    best = std::min(best, placement);
    // Equal placements share a rank: among 1, 1 and 3, the last one gets rank 3.
    const auto better = std::ranges::count_if(players, [&](const auto& other) { return other.second < best; });
    return {{"rank", better + 1}, {"players", players.size()}};
}
