/*
 * Reports no current profile, so callers take their path without one, and saving does nothing.
 */
#include "game/player/GuestAccount.h"
#include "game/player/PlayerLevel.h"
#include "game/player/PlayerStats.h"
#include "game/player/Progression.h"

// Goes when profile and progression are in.
Event<std::string_view, int, int> PlayerStats::Changed;

PlayerProfile* GuestAccount::Current() { return nullptr; }
void GuestAccount::Persist() {}
int PlayerLevel::LevelOf(int) { return 1; }
// Keeps no total: the amount is passed as both numbers of the event.
void Progression::Count(std::string_view key, int amount) { PlayerStats::Changed(key, amount, amount); }
