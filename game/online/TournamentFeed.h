#pragma once

#include "engine/base/Event.h"

#include <cstdint>
#include <string>
#include <vector>

enum class GameModeKind;

// One online tournament of the timetable. Times are UTC seconds.
struct TournamentSlot {
    std::string Id;
    std::int64_t StartsAt = 0, EndsAt = 0;
    bool Live = false;

    std::int64_t StartsIn() const; // seconds; negative once it is past
    std::int64_t EndsIn() const;
};

struct TournamentSchedule {
    TournamentSlot Current, Next; // without an id there is none
    int PrizeKristal = 0, PrizeDamla = 0;
    int EveryMinutes = 0, WindowMinutes = 0;
    int Players = 8;
};

// How the player did in a tournament.
struct TournamentOutcome {
    int Placement = 1;
    int Rounds = 0;
    std::vector<GameModeKind> Games; // in their order
};

// The timetable of the online tournaments. Only the game's server has one.
namespace TournamentFeed {
void Refresh(bool force); // at most once a minute, unless forced
bool Loaded();
bool Available();
bool IsLive();
const TournamentSchedule& Schedule();
const TournamentSlot* Upcoming(); // the one that runs, else the next one, else none
extern Event<> Changed;

// A result counts for the tournament that was live when the player started.
void TournamentStarted();
void TournamentFinished(const TournamentOutcome& outcome); // the first call after a start counts
int LastRank();                                            // among everybody who played it; 0 until the server has told
int LastPlayers();

void ResetStatics();
} // namespace TournamentFeed
