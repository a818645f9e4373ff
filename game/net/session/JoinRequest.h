#pragma once

#include "game/net/session/NetPeer.h"

#include <string>

// What a device says when it wants to join. A host that speaks another version reads no further than that.
struct JoinRequest {
    int Version = 0;
    NetPeer Player;
    std::string Room, Ticket, Match; // empty when it comes from nowhere in particular

    void Describe(NetFields& field);
};
