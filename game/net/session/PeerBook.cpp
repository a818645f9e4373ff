/*
 * Keeps the list of players and, beside it, the papers that admitted clients sent when joining.
 * Admit and Remove change both under the same client id. Find and Local scan the list and return
 * pointers into it, which adding or removing a player can invalidate.
 */
#include "game/net/session/PeerBook.h"

#include "game/net/NetRecord.h"
#include "game/net/session/JoinRequest.h"
#include "game/net/session/NetSession.h"

#include <algorithm>

const NetPeer* PeerBook::Find(std::uint64_t clientId) const {
    const auto found = std::ranges::find(peers, clientId, &NetPeer::ClientId);
    return found == peers.end() ? nullptr : &*found;
}

const NetPeer* PeerBook::Local() const {
    const auto found = std::ranges::find_if(peers, &NetPeer::IsLocal);
    return found == peers.end() ? nullptr : &*found;
}

// The shared empty instance gives callers a valid reference even for an unknown id.
const PeerBook::Papers& PeerBook::PapersOf(std::uint64_t clientId) const {
    static const Papers none;
    const auto found = papers.find(clientId);
    return found == papers.end() ? none : found->second;
}

void PeerBook::Admit(std::uint64_t clientId, JoinRequest request) {
    request.Player.ClientId = clientId; // overwrite what the client claims about itself
    request.Player.IsHost = false;
    peers.push_back(std::move(request.Player));
    papers[clientId] = {std::move(request.Room), std::move(request.Ticket), std::move(request.Match)};
}

std::optional<NetPeer> PeerBook::Remove(std::uint64_t clientId) {
    const auto found = std::ranges::find(peers, clientId, &NetPeer::ClientId);
    if (found == peers.end()) return {};
    NetPeer removed = std::move(*found);
    peers.erase(found);
    papers.erase(clientId);
    return removed;
}

// The limit leaves room for the host besides the clients: 8 + 1 = 9 entries.
void PeerBook::Describe(NetFields& field) { field.List(peers, NetSession::MaxPeers + 1); }
