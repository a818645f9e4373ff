#pragma once

#include "game/net/match/NetMatchSetup.h"

#include <vector>

class Match;
class NetLink;
struct ModeDef;
struct NetPeer;

// Who plays in a net match, and as what.
namespace NetLineup {
// The wanted one, or the first there is: not every mode is for several devices, nor known to all.
const ModeDef& Playable(const ModeDef* wanted);

NetLineupEntry EntryOf(const NetPeer& peer, bool equal);
NetLineupEntry LocalEntry(bool equal); // without a session
// The host first, then the others as they came; bots take what is left. So many of them, or -1: as many as the mode
// wants. Without a seed it draws one.
NetMatchSetup Build(const ModeDef& mode, int seed, int bots, const std::vector<NetPeer>& peers, bool dedicated);

// On every device: a creature for each seat, in their order. Whom the player blocked has another name on his device.
void Spawn(Match& match, const NetMatchSetup& setup, const NetLink& link, bool hosting);
} // namespace NetLineup
