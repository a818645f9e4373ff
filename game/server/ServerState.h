#pragma once

#include "game/server/RoomReservation.h"
#include "game/server/ServerConfig.h"

#include <string_view>

enum class ServerPhase {
    Lobby,     // the server waits for players
    Countdown, // the server counts down to the next match
    Starting,
    Playing,
    Results,
};

// The current state of a game server, as reported to its players, its status page and the backend.
struct ServerState {
    ServerConfig Config;
    ServerPhase Phase = ServerPhase::Lobby;
    float Countdown = -1;          // seconds until the match; -1 without a countdown, 0 once the match has begun
    const ModeDef* Mode = nullptr; // mode of the running or next match
    int Matches = 0;               // number of matches that this server has finished
    double StartedAt = 0;          // when the server started, in seconds on the program's clock
    RoomReservation Room;

    std::string_view PhaseName() const;
    std::string_view ApiState() const; // the phase as reported to the backend: "lobby", "countdown" or "playing"
    std::string ModeId() const;
    int Uptime() const; // seconds since the server started
};
