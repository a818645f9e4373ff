#pragma once

#include "game/player/ModeCatalog.h"

#include <string_view>

struct PlayerProfile;

// One door to statistics, achievements, challenges and season.
namespace Progression {
void Init();
void Count(std::string_view key, int amount = 1);
void OnMatch(GameModeKind kind, int placement, int total, bool won, bool survived, int score);
void OnTournament(int placement, int total, int rounds);
// Held within the places that there were.
int PlaceOf(int placement, int total);
int MatchPoints(int placement, int total, bool won);
int TournamentPoints(int placement, int total, int rounds);
int AttentionCount();
void Repair(PlayerProfile& profile);
void ResetStatics();
} // namespace Progression
