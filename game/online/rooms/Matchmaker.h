#pragma once

#include "engine/base/Event.h"
#include "engine/base/Task.h"
#include "game/player/cosmetics/CosmeticCatalog.h"

#include <string>
#include <string_view>
#include <vector>

struct ModeDef;

enum class MatchmakingState { Idle, Searching, Waiting, Connecting, Starting, Failed };

// Somebody with whom the player waits for the match.
struct MatchSeat {
    std::string PlayerId; // "peer:3" for somebody without an account
    std::string Name;
    std::string Style, Color; // the creature's
    int Level = 1;
    CosmeticLook Outfit;
    bool IsMe = false, IsHost = false;

    bool HasAccount() const { return !PlayerId.empty() && !PlayerId.starts_with("peer:"); }
};

// Quick play: finds a game server and waits there with the others. The server starts the match, and the director plays
// it. Where there is no server, the search fails and the match is played with bots.
namespace Matchmaker {
// An address that is used in place of the one that the game's backend picks; off: plays with bots only.
void ConfigureDedicated(std::string_view address, bool off);
bool Available();

void Begin(const ModeDef& mode);
void Cancel();
void AfterMatch(); // the player has left it

MatchmakingState State();
bool Active();                         // neither idle nor failed
const std::vector<MatchSeat>& Seats(); // the player's own first; until the next change
int Capacity();
float Countdown(); // seconds until the match starts; -1 while nothing counts
bool UsesDedicated();
std::string DedicatedAddress();
std::string LastErrorKey(); // empty for none
std::string StatusText();
extern Event<> Changed; // any of these

// What a game server wants to see, of a room's match or for quick play. Empty when there is none.
Task<std::string> TicketAsync(std::string roomMatch = {});

void ResetStatics();
} // namespace Matchmaker
