#pragma once

#include "engine/base/Task.h"

#include <cstdint>
#include <map>
#include <string>

class NetMatchHost;
class RoundManager;
struct ServerState;

// Reports a game server to the backend: regular heartbeats, match results, and the shutdown. Answers to heartbeats may
// contain a room reservation.
class ServerApi : public Tasks::Host {
public:
    explicit ServerApi(ServerState& server) : state(server) {}

    // Sends heartbeats until the program ends; returns at once if no backend address is set.
    Task<> ServerHeartbeatRoutine();
    bool HeartbeatNow = false; // set this to send the next heartbeat early

    // Stores the players' tickets at the start of a match. A ticket proves who a player is; players without one can
    // play, but their result is not reported.
    void CaptureServerTickets(const NetMatchHost& match);
    void ReportServerMatch(const NetMatchHost& match, const RoundManager& round);
    void SayGoodbye();

    std::string HeartbeatJson() const;
    // Returns the id without characters that are not allowed in a match id.
    static std::string SafeId(const std::string& id);

private:
    Task<> SendResult(std::string body, int players);

    ServerState& state;
    std::string matchId;
    std::map<std::uint64_t, std::string> tickets; // the players' tickets by client id
};
