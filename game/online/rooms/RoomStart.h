#pragma once

#include "game/core/BotRoster.h"
#include "game/online/rooms/RoomMember.h"

#include <string>
#include <vector>

// A room's match that is about to start, as passed to the director.
struct RoomStart {
    std::string ModeId;
    int Seed = 0;
    std::vector<RoomMember> Members; // the room's members, the host first
    std::vector<BotProfile> Lineup;  // bots that replace the other members if there is no network
    std::string Net;                 // where the match runs: "server", "direct" (on the host's device) or "local"
    std::string Address;
    std::string RoomCode;
    int Bots = -1; // number of bots in the match; -1 leaves it to the game mode
    bool IsHost = false;
    std::string Match; // the server's id of the match
    int Epoch = 0;
};
