#pragma once

#include "engine/base/Event.h"
#include "engine/base/Task.h"
#include "game/player/cosmetics/CosmeticCatalog.h"

#include <string>
#include <string_view>
#include <vector>

struct ModeDef;

enum class MatchmakingState { Idle, Searching, Waiting, Connecting, Starting, Failed };

// A player who waits for the same match.
struct MatchSeat {
    std::string PlayerId; // the waiting player's id, or "peer:3" if they have no account
    std::string Name;
    std::string Style, Color; // the waiting player's creature class and colour
    int Level = 1;
    CosmeticLook Outfit;
    bool IsMe = false, IsHost = false;

    bool HasAccount() const { return !PlayerId.empty() && !PlayerId.starts_with("peer:"); }
};

// Quick play: finds a game server and waits there for other players. The server starts the match, and the director runs
// it. If no server is found, the search fails and the match is played with bots.
namespace Matchmaker {
// Uses this server address instead of asking the backend for one. `off`: never search, play with bots only.
void ConfigureDedicated(std::string_view address, bool off);
bool Available();

void Begin(const ModeDef& mode);
void Cancel();
void AfterMatch(); // call when the player has left the match

MatchmakingState State();
bool Active(); // whether a search for a match, or the match itself, is in progress
// The players who wait for the match, the local one first; valid until the next change.
const std::vector<MatchSeat>& Seats();
int Capacity();
float Countdown(); // seconds until the match starts, -1 if there is no countdown
bool UsesDedicated();
std::string DedicatedAddress();
std::string LastErrorKey(); // text key of the last matchmaking error, empty if there is none
std::string StatusText();
extern Event<> Changed; // raised when the search's state, players or countdown change

// Returns the ticket that admits the player to a game server: for the given room match, or for quick play if empty.
// Empty if the backend gives none.
Task<std::string> TicketAsync(std::string roomMatch = {});

void ResetStatics();
} // namespace Matchmaker
