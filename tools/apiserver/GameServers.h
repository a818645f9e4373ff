#pragma once

#include "tools/apiserver/Router.h"

namespace Served {
class World;

// What a game server learns of the room that plays on it.
struct Reservation {
    std::string Match, Room, Mode; // the room by its code
    int Epoch, Expected;           // which start of the room it is, and how many players come
    std::string Fill;
    int Bots;
    std::int64_t Since = 0; // milliseconds UTC
    bool Taken = false;     // the server has said so
};

// The game servers that are heard from, and the rooms that play there.
class GameServers {
public:
    explicit GameServers(World& whole) : world(whole) {}
    void AddRoutes(Router& router);
    // The address of an idle server, which is the room's from now on. None when all are busy.
    std::optional<std::string> Reserve(Reservation reservation);
    void Release(std::string_view match);

private:
    struct GameServer {
        std::string Name, Host, Region, State, Mode, Room;
        int Port, Players, Capacity;
        std::int64_t HeardAt; // milliseconds UTC
        std::optional<Reservation> Reserved;

        std::string Address() const;
    };

    void ForgetSilent();
    JsonValue::Object Describe(const std::string& id, const GameServer& server) const;
    JsonValue::Object List();
    JsonValue::Object Pick(const Call& call);
    JsonValue::Object Heartbeat(const Call& call);

    World& world;
    std::map<std::string, GameServer> servers; // by id
};
} // namespace Served
