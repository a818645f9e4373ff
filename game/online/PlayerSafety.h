#pragma once

#include "engine/base/Event.h"
#include "engine/base/Task.h"
#include "game/player/PlayerProfile.h"

#include <span>
#include <string>
#include <string_view>

enum class ReportReason { Name, Cheating, Other };

// Blocking and reporting other players. The block list is stored in the profile, and the server gets a copy.
namespace PlayerSafety {
std::span<const BlockedPlayer> Blocked();
bool IsBlocked(std::string_view playerId);
// Whether the player can be blocked and reported: true for all real players but the local one.
bool CanActOn(std::string_view playerId);
void Block(std::string_view playerId, std::string_view name);
void Unblock(std::string_view playerId);
extern Event<> Changed;
void SyncToServer();

// The name to show for another player: a neutral one if the player is blocked or the name is offensive.
std::string DisplayName(std::string_view name, std::string_view playerId);
// A neutral name to show instead of the real one; the same seed always gives the same name.
std::string Masked(std::string_view seed);
std::string SafeOwnName(); // the local player's name as sent to others: a neutral one if it is offensive

// Reports a player. `context` is where: "friends", "leaderboard", "room" or "match". Returns false if the server did
// not accept the report.
Task<bool> ReportAsync(std::string playerId, std::string name, ReportReason reason, std::string context);

void ResetStatics();
} // namespace PlayerSafety
