/*
 * Joins the parts of the server: it registers their routes on one router, gives them a common
 * clock and passes the deletion of an account on to those that keep data about it. Small helpers
 * for time and text follow.
 */
#include "tools/apiserver/World.h"

#include <chrono>
#include <fmt/chrono.h>

using namespace Served;

void World::AddRoutes(Router& router) {
    Accounts.AddRoutes(router);
    Saves.AddRoutes(router);
    Friends.AddRoutes(router);
    Rooms.AddRoutes(router);
    GameServers.AddRoutes(router);
    Boards.AddRoutes(router);
    Tournaments.AddRoutes(router);
    Reports.AddRoutes(router);
}

// PassTime shifts this clock, and with it the tournament slots.
std::int64_t World::Now() const {
    const auto now = std::chrono::system_clock::now().time_since_epoch();
    return std::chrono::duration_cast<std::chrono::milliseconds>(now).count() + passed;
}

// Without the test for an empty setting, a call with an empty token would match it.
void World::RequireServer(const Call& call) const {
    if (Settings.ServerToken.empty() || call.Bearer != Settings.ServerToken) throw Refusal{401, "no_game_server"};
}

void World::Delete(std::string_view accountId) {
    Rooms.Forget(accountId);
    Friends.Forget(accountId);
    Boards.Forget(accountId);
    Tournaments.Forget(accountId);
    Accounts.Forget(accountId);
}

double Served::RealSeconds() {
    return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

std::string Served::IsoTime(std::int64_t milliseconds) {
    return fmt::format("{:%Y-%m-%dT%H:%M:%S}.{:03}Z", fmt::gmtime(static_cast<std::time_t>(milliseconds / 1000)),
                       milliseconds % 1000);
}

// A value of another type is refused like a missing one, with "name_missing" for the key "name".
std::string Served::RequiredText(const JsonValue& object, std::string_view key) {
    const JsonValue& value = object[key];
    if (!value.IsText()) throw Refusal{400, fmt::format("{}_missing", key)};
    return value.Text();
}
