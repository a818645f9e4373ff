#pragma once

#include <optional>
#include <string>
#include <string_view>

// Codes of eight characters by which players find each other: "NORBLE-7ZHT-5GEL". Friend lists and servers store them,
// so a player's code must never change.
namespace FriendCodes {
// Letters and digits of friend codes, without those that look alike.
inline constexpr std::string_view Alphabet = "ABCDEFGHJKLMNPQRSTUVWXYZ23456789";
inline constexpr std::size_t Length = 8;

std::string FromPlayerId(std::string_view playerId);
std::string Pretty(std::string_view raw);
// Turns what a player typed into a raw code. None if it is not a valid code.
std::optional<std::string> Normalize(std::string_view input);
} // namespace FriendCodes
