#pragma once

#include "game/net/MessageNames.h"
#include "game/net/NetRecord.h"

#include <string>

// Sent by a game server to the players who wait there for a match.
struct ServerLobby {
    static constexpr const char* Message = NetProtocol::Lobby;

    std::string Phase;   // what the server is doing: "lobby", "countdown", "starting", "playing" or "results"
    float Countdown = 0; // seconds until the match starts; only valid in the phase "countdown"
    int Connected = 0, Capacity = 0;
    std::string Mode; // game mode of the next match
    int Matches = 0;  // matches played on this server so far

    void Describe(NetFields& field) {
        field.String(Phase, 32);
        field.Float(Countdown, -1, NetFields::Day);
        field.Byte(Connected);
        field.Byte(Capacity);
        field.String(Mode, 64);
        field.Int(Matches);
    }
};
