/*
 * Keeps a table of game servers that is filled by their heartbeats, and books idle ones for rooms.
 * Reserve attaches a reservation to a server and returns its address at once; the server itself
 * learns of it from the answer to its next heartbeat. Later heartbeats show whether it has taken
 * the room, finished the match or moved on, and IsOver then frees it, unless Release did so
 * before. Silent servers are dropped without a timer, whenever List, Pick or Reserve is about to
 * read the table.
 */
#include "tools/apiserver/GameServers.h"

#include "tools/apiserver/World.h"

#include <fmt/format.h>

using namespace Served;

namespace {
constexpr std::int64_t HeardLasts = 45'000; // milliseconds without a heartbeat until a server is dropped
constexpr std::int64_t TakeWithin = 60'000; // milliseconds for the server to confirm a reservation

// Whether a reservation has ended: the server reports its match as done, has moved on to another room, or never
// confirmed it.
bool IsOver(const Reservation& reservation, const JsonValue& beat, std::int64_t now) {
    // Comparing the match id keeps a late report about an earlier match from ending the current
    // reservation.
    if (beat["done"].Text() == reservation.Match) return true;
    // Until the server has taken the room, a different room is normal and only time counts: 30,000
    // milliseconds after booking the reservation stands, at 60,001 it is over. Once taken, any
    // other room ends it.
    return reservation.Taken ? beat["room"].Text() != reservation.Room : now - reservation.Since > TakeWithin;
}

JsonValue::Object DescribeReservation(const Reservation& reservation) {
    return {{"id", reservation.Match},    {"room", reservation.Room},         {"mode", reservation.Mode},
            {"epoch", reservation.Epoch}, {"expected", reservation.Expected}, {"fill", reservation.Fill},
            {"bots", reservation.Bots}};
}
} // namespace

void GameServers::AddRoutes(Router& router) {
    router.On("GET /api/servers", [this](const Call&) { return List(); });
    router.On("GET /api/servers/pick", [this](const Call& call) { return Pick(call); });
    router.On("POST /api/servers/heartbeat", [this](const Call& call) { return Heartbeat(call); });
    router.On("POST /api/servers/bye", [this](const Call& call) {
        world.RequireServer(call);
        // This also drops a reservation the server still held. An unknown id changes nothing.
        servers.erase(RequiredText(call.Body, "id"));
        return JsonValue::Object();
    });
}

// A server with the host "auto" runs on this machine, like everything here.
std::string GameServers::GameServer::Address() const {
    return fmt::format("{}:{}", Host == "auto" ? "127.0.0.1" : Host, Port);
}

void GameServers::ForgetSilent() {
    std::erase_if(servers, [&](const auto& entry) { return world.Now() - entry.second.HeardAt > HeardLasts; });
}

std::optional<std::string> GameServers::Reserve(Reservation reservation) {
    ForgetSilent();
    for (auto& [id, server] : servers) {
        // The reservation itself makes a server busy, so a second room can't get it before its
        // next heartbeat reports a change.
        const bool idle = server.State == "lobby" && server.Players == 0 && server.Room.empty() && !server.Reserved;
        if (!idle || server.Capacity < reservation.Expected) continue;
        // The time to confirm starts here, whatever Since the caller passed in.
        reservation.Since = world.Now();
        server.Reserved = std::move(reservation);
        return server.Address();
    }
    return std::nullopt;
}

void GameServers::Release(std::string_view match) {
    for (auto& [id, server] : servers)
        if (server.Reserved && server.Reserved->Match == match) server.Reserved.reset();
}

JsonValue::Object GameServers::Describe(const std::string& id, const GameServer& server) const {
    return {{"id", id},
            {"name", server.Name},
            {"address", server.Address()},
            {"region", server.Region},
            {"state", server.State},
            {"mode", server.Mode},
            {"players", server.Players},
            {"capacity", server.Capacity}};
}

JsonValue::Object GameServers::List() {
    ForgetSilent();
    JsonValue::List described;
    for (const auto& [id, server] : servers) described.emplace_back(Describe(id, server));
    return {{"servers", std::move(described)}};
}

// Picks a server for a player: preferably one that isn't playing, has the wanted mode and the most players waiting.
JsonValue::Object GameServers::Pick(const Call& call) {
    ForgetSilent();
    const auto mode = call.Query.find("mode");
    const auto rank = [&](const GameServer& server) {
        // Tuples compare from left to right, so a waiting server in the wrong mode with 1 player
        // (true, false, 1) beats a playing one in the right mode with 9 (false, true, 9).
        return std::tuple(server.State != "playing", mode != call.Query.end() && server.Mode == mode->second,
                          server.Players);
    };
    const std::pair<const std::string, GameServer>* best = nullptr;
    for (const auto& entry : servers) {
        const GameServer& server = entry.second;
        if (server.Reserved || !server.Room.empty() || server.Players >= server.Capacity) continue;
        // Only a strictly better rank replaces the best so far, so on a tie the server with the
        // lowest id wins.
        if (!best || rank(server) > rank(best->second)) best = &entry;
    }
    if (!best) throw Refusal{404, "no_server"};
    return {{"server", Describe(best->first, best->second)}};
}

JsonValue::Object GameServers::Heartbeat(const Call& call) {
    world.RequireServer(call);
    const JsonValue& beat = call.Body;
    // The first heartbeat of an id creates its entry. Later ones overwrite what the server reports
    // but leave Reserved alone, since that belongs to this side.
    GameServer& server = servers[RequiredText(beat, "id")];
    server.Name = beat["name"].Text();
    server.Host = RequiredText(beat, "host");
    server.Port = beat["port"].Int();
    server.Region = beat["region"].Text();
    server.State = RequiredText(beat, "state");
    server.Mode = beat["mode"].Text();
    server.Room = beat["room"].Text();
    server.Players = beat["players"].Int();
    server.Capacity = beat["capacity"].Int();
    server.HeardAt = world.Now();
    std::optional<Reservation>& reserved = server.Reserved;
    if (!reserved) return {};
    // Once set, Taken stays set. This must come before IsOver: a server that first reports the
    // room after 61 seconds would otherwise lose it as unconfirmed.
    reserved->Taken |= server.Room == reserved->Room;
    if (IsOver(*reserved, beat, server.HeardAt)) {
        reserved.reset();
        return {};
    }
    // The reservation is repeated in the answer to each heartbeat until it ends, so a lost answer
    // is made up for by the next one.
    return {{"reservation", DescribeReservation(*reserved)}};
}
