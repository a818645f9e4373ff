#pragma once

#include <string_view>

enum class GameModeKind;
struct PlayerProfile;

// Common entry point for statistics, achievements, challenges and the season pass.
namespace Progression {
void Init();
void Count(std::string_view key, int amount = 1);
void OnMatch(GameModeKind kind, int placement, int total, bool won, bool survived, int score);
void OnTournament(int placement, int total, int rounds);
// Clamps a placement to 1..total.
int PlaceOf(int placement, int total);
int MatchPoints(int placement, int total, bool won);
int TournamentPoints(int placement, int total, int rounds);
int AttentionCount();
void Repair(PlayerProfile& profile);
void ResetStatics();
} // namespace Progression
