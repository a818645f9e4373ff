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
bool CanActOn(std::string_view playerId); // true for real players other than the local one
void Block(std::string_view playerId, std::string_view name);
void Unblock(std::string_view playerId);
extern Event<> Changed;
void SyncToServer();

// The name to show for another player: a neutral one if the player is blocked or the name is offensive.
std::string DisplayName(std::string_view name, std::string_view playerId);
std::string Masked(std::string_view seed); // a neutral name; the same seed always gives the same one
std::string SafeOwnName();                 // the player's own name as sent to others

// Reports a player. `context` is where: "friends", "leaderboard", "room" or "match". Returns false if the server did
// not accept the report.
Task<bool> ReportAsync(std::string playerId, std::string name, ReportReason reason, std::string context);

void ResetStatics();
} // namespace PlayerSafety
