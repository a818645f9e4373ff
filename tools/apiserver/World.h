#pragma once

#include "tools/apiserver/Accounts.h"
#include "tools/apiserver/ApiServer.h"
#include "tools/apiserver/Boards.h"
#include "tools/apiserver/Friends.h"
#include "tools/apiserver/GameServers.h"
#include "tools/apiserver/Reports.h"
#include "tools/apiserver/Rooms.h"
#include "tools/apiserver/Saves.h"
#include "tools/apiserver/Tournaments.h"

namespace Served {
// All data of the server.
class World {
public:
    explicit World(ApiServerSettings chosen) : Settings(std::move(chosen)) {}
    void AddRoutes(Router& router);

    std::int64_t Now() const; // milliseconds since 1970, UTC
    void PassTime(double seconds) { passed += static_cast<std::int64_t>(seconds * 1000); }
    void RequireServer(const Call& call) const; // throws a Refusal unless the caller is a game server
    // Deletes an account with all of its data.
    void Delete(std::string_view accountId);

    const ApiServerSettings Settings;
    Served::Accounts Accounts{*this};
    Served::Saves Saves{*this};
    Served::Friends Friends{*this};
    Served::Rooms Rooms{*this};
    Served::GameServers GameServers{*this};
    Served::Boards Boards{*this};
    Served::Tournaments Tournaments{*this};
    Served::Reports Reports{*this};

private:
    std::int64_t passed = 0;
};

double RealSeconds(); // a clock that PassTime doesn't change
// "2026-05-01T17:30:00.000Z"
std::string IsoTime(std::int64_t milliseconds);
// Throws a Refusal if the value is missing or not a text.
std::string RequiredText(const JsonValue& object, std::string_view key);
} // namespace Served
