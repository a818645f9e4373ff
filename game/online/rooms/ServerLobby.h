#pragma once

#include "game/net/MessageNames.h"
#include "game/net/NetRecord.h"

#include <string>

// What a game server tells those who wait on it for a match.
struct ServerLobby {
    static constexpr const char* Message = NetProtocol::Lobby;

    std::string Phase;   // "lobby", "countdown", "starting", "playing", "results"
    float Countdown = 0; // seconds; counts only in its phase
    int Connected = 0, Capacity = 0;
    std::string Mode; // of the next match
    int Matches = 0;  // played so far

    void Describe(NetFields& field) {
        field.String(Phase, 32);
        field.Float(Countdown, -1, NetFields::Day);
        field.Byte(Connected);
        field.Byte(Capacity);
        field.String(Mode, 64);
        field.Int(Matches);
    }
};
