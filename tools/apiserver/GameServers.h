#pragma once

#include "tools/apiserver/Router.h"

namespace Served {
class World;

// A room's booking of a game server, as told to that server.
struct Reservation {
    std::string Match, Room, Mode; // Room is the room's code
    int Epoch, Expected;           // number of this start of the room, and number of players to expect
    std::string Fill;
    int Bots;
    std::int64_t Since = 0; // milliseconds UTC
    bool Taken = false;     // the server has confirmed it
};

// The running game servers and the rooms that have booked them.
class GameServers {
public:
    explicit GameServers(World& whole) : world(whole) {}
    void AddRoutes(Router& router);
    // Books an idle server for a room and returns its address, or none if all are busy.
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
