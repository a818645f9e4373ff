#pragma once

#include "game/net/session/NetPeer.h"

#include <string>

// What a device sends when it joins a session. If the version differs from the host's, the host ignores the rest.
struct JoinRequest {
    int Version = 0;
    NetPeer Player;
    std::string Room, Ticket, Match; // empty unless the player comes from a room

    void Describe(NetFields& field);
};
