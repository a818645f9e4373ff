#pragma once

#include "engine/base/Task.h"

#include <cstdint>
#include <map>
#include <string>

class NetMatchHost;
class RoundManager;
struct ServerState;

// What a game server tells the game's backend: that it lives, who won, and goodbye. The answers may bring a room.
class ServerApi : public Tasks::Host {
public:
    explicit ServerApi(ServerState& server) : state(server) {}

    Task<> ServerHeartbeatRoutine(); // ends at once without an address
    bool HeartbeatNow = false;       // something happened that the backend should hear of soon

    // A player's ticket proves who he is. Without one he plays too, but nobody counts it.
    void CaptureServerTickets(const NetMatchHost& match);
    void ReportServerMatch(const NetMatchHost& match, const RoundManager& round);
    void SayGoodbye();

    std::string HeartbeatJson() const;
    static std::string SafeId(const std::string& id); // as a part of a match's name

private:
    Task<> SendResult(std::string body, int players);

    ServerState& state;
    std::string matchId;
    std::map<std::uint64_t, std::string> tickets; // by client
};
