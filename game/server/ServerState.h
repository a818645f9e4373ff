#pragma once

#include "game/server/RoomReservation.h"
#include "game/server/ServerConfig.h"

#include <string_view>

enum class ServerPhase {
    Lobby,     // waits for players
    Countdown, // to the next match
    Starting,
    Playing,
    Results,
};

// What a game server is at. Its players, its operators and the game's backend hear of it, each in his own way.
struct ServerState {
    ServerConfig Config;
    ServerPhase Phase = ServerPhase::Lobby;
    float Countdown = -1;          // seconds; -1 while nothing counts, 0 once the match begins
    const ModeDef* Mode = nullptr; // of the next match, or of the one that runs
    int Matches = 0;               // that have ended
    double StartedAt = 0;          // real time
    RoomReservation Room;

    std::string_view PhaseName() const;
    std::string_view ApiState() const; // the coarse one: "lobby", "countdown" or "playing"
    std::string ModeId() const;
    int Uptime() const; // seconds
};
