#pragma once

#include "engine/base/Event.h"
#include "game/player/PlayerProfile.h"

#include <optional>
#include <span>
#include <string>
#include <string_view>

// Friend data in the local profile: recent players, the player's own friend code, and friends from old versions.
namespace FriendList {
inline constexpr int MaxRecent = 8;

std::span<const FriendEntry> Legacy();
std::span<const RecentPlayer> Recent();
void RecordMatch(std::span<const RecentPlayer> players);
std::string DisplayName(const FriendEntry& entry);
std::string MyCodeRaw();
std::string MyCode();
std::string Pretty(std::string_view raw);
// Returns a typed friend code without prefix and dashes; none if it is not valid.
std::optional<std::string> Normalize(std::string_view input);
int AcceptedCount();
void Raise();
extern Event<> Changed;
void ResetStatics();
} // namespace FriendList
