#pragma once

#include "engine/base/Event.h"
#include "engine/base/Task.h"
#include "game/player/PlayerProfile.h"

#include <span>
#include <string>
#include <string_view>

enum class ReportReason { Name, Cheating, Other };

// Protects the player from others. Whom he blocks stands in his profile, and the server gets a copy.
namespace PlayerSafety {
std::span<const BlockedPlayer> Blocked();
bool IsBlocked(std::string_view playerId);
bool CanActOn(std::string_view playerId); // somebody real, and not the player himself
void Block(std::string_view playerId, std::string_view name);
void Unblock(std::string_view playerId);
extern Event<> Changed;
void SyncToServer();

// Neutral names for whoever is blocked or has an ugly one.
std::string DisplayName(std::string_view name, std::string_view playerId);
std::string Masked(std::string_view seed); // the same for the same seed
std::string SafeOwnName();                 // as others get it

// Where it was made: "friends", "leaderboard", "room", "match". False when the server did not take it.
Task<bool> ReportAsync(std::string playerId, std::string name, ReportReason reason, std::string context);

void ResetStatics();
} // namespace PlayerSafety
