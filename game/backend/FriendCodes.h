#pragma once

#include <optional>
#include <string>
#include <string_view>

// Eight characters by which players find each other: "NORBLE-7ZHT-5GEL". Friend lists and servers keep them,
// so a player's code never changes.
namespace FriendCodes {
inline constexpr std::string_view Alphabet = "ABCDEFGHJKLMNPQRSTUVWXYZ23456789"; // nothing that looks like another
inline constexpr std::size_t Length = 8;

std::string FromPlayerId(std::string_view playerId);
std::string Pretty(std::string_view raw);
// What a player typed, as a raw code; none when it is no code.
std::optional<std::string> Normalize(std::string_view input);
} // namespace FriendCodes
