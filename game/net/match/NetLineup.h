#pragma once

#include "game/net/match/NetMatchSetup.h"

#include <vector>

class Match;
class NetLink;
struct ModeDef;
struct NetPeer;

// Decides who plays in a network match, and with which creature.
namespace NetLineup {
// Returns the wanted mode, or the first online mode if the wanted one is unknown or can't be played online.
const ModeDef& Playable(const ModeDef* wanted);

NetLineupEntry EntryOf(const NetPeer& peer, bool equal);
NetLineupEntry LocalEntry(bool equal); // the local player's entry when there is no session
// Puts the host first, then the other players in order of joining, then bots. The number of bots may be -1 to fill all
// seats of the mode. Seed 0 picks a random one.
NetMatchSetup Build(const ModeDef& mode, int seed, int bots, const std::vector<NetPeer>& peers, bool dedicated);

// Creates a creature for each seat, in order, on the host and on every client. Players blocked on this device appear
// here under another name.
void Spawn(Match& match, const NetMatchSetup& setup, const NetLink& link, bool hosting);
} // namespace NetLineup
