#pragma once

#include "game/core/BotRoster.h"
#include "game/online/rooms/RoomMember.h"

#include <string>
#include <vector>

// The match of a room, as the director gets it.
struct RoomStart {
    std::string ModeId;
    int Seed = 0;
    std::vector<RoomMember> Members; // the host first
    std::vector<BotProfile> Lineup;  // who plays for the others when there is no network
    std::string Net;                 // "server", "direct" or "local"
    std::string Address;
    std::string RoomCode;
    int Bots = -1; // -1: as many as the mode wants
    bool IsHost = false;
    std::string Match; // the server's name for it
    int Epoch = 0;
};
