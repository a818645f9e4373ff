#pragma once

#include "engine/base/Event.h"

#include <cstdint>
#include <string>
#include <vector>

enum class GameModeKind;

// One online tournament in the schedule. Times are in UTC seconds.
struct TournamentSlot {
    std::string Id;
    std::int64_t StartsAt = 0, EndsAt = 0;
    bool Live = false;

    std::int64_t StartsIn() const; // seconds until the tournament starts; negative after the start
    std::int64_t EndsIn() const;
};

struct TournamentSchedule {
    TournamentSlot Current, Next; // the running and the next tournament; an empty id means there is none
    int PrizeKristal = 0, PrizeDamla = 0;
    int EveryMinutes = 0, WindowMinutes = 0;
    int Players = 8;
};

// The player's result in a tournament.
struct TournamentOutcome {
    int Placement = 1;
    int Rounds = 0;
    std::vector<GameModeKind> Games; // game modes of the tournament's rounds, in the order played
};

// The schedule of online tournaments, loaded from the game's server. Not available offline.
namespace TournamentFeed {
void Refresh(bool force); // loads the tournament schedule, at most once a minute unless forced
bool Loaded();
bool Available();
bool IsLive();
const TournamentSchedule& Schedule();
const TournamentSlot* Upcoming(); // the running tournament, else the next one, else null
extern Event<> Changed;

// Call when the player starts a tournament: the result counts for the one that is live at that moment.
void TournamentStarted();
// Sends the player's result; only the first call after a tournament's start counts.
void TournamentFinished(const TournamentOutcome& outcome);
int LastRank(); // the player's rank in the last tournament; 0 until the server has answered
int LastPlayers();

void ResetStatics();
} // namespace TournamentFeed
