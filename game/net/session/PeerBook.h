#pragma once

#include "game/net/session/NetPeer.h"

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <vector>

struct JoinRequest;

// The players of a session, in order of joining. Hosts send it to their clients.
class PeerBook {
public:
    // The room code, ticket and match id that a client sent when it joined. Only the host has them.
    struct Papers {
        std::string Room, Ticket, Match;
    };

    const std::vector<NetPeer>& All() const { return peers; }
    const NetPeer* Find(std::uint64_t clientId) const;
    const NetPeer* Local() const;
    // What this client sent when it joined; empty if it is not in the session.
    const Papers& PapersOf(std::uint64_t clientId) const;

    void Add(NetPeer peer) { peers.push_back(std::move(peer)); }
    void Admit(std::uint64_t clientId, JoinRequest request);
    std::optional<NetPeer> Remove(std::uint64_t clientId);

    void Describe(NetFields& field);

private:
    std::vector<NetPeer> peers;
    std::map<std::uint64_t, Papers> papers;
};
