#pragma once

#include "game/net/session/NetPeer.h"

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <vector>

struct JoinRequest;

// Who takes part in a session, in order of joining. It travels as a list of players.
class PeerBook {
public:
    // What a client said when he came; only his host knows it.
    struct Papers {
        std::string Room, Ticket, Match;
    };

    const std::vector<NetPeer>& All() const { return peers; }
    const NetPeer* Find(std::uint64_t clientId) const;
    const NetPeer* Local() const;
    const Papers& PapersOf(std::uint64_t clientId) const; // empty for whoever is not here

    void Add(NetPeer peer) { peers.push_back(std::move(peer)); }
    void Admit(std::uint64_t clientId, JoinRequest request);
    std::optional<NetPeer> Remove(std::uint64_t clientId);

    void Describe(NetFields& field);

private:
    std::vector<NetPeer> peers;
    std::map<std::uint64_t, Papers> papers;
};
