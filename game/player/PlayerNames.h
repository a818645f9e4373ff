#pragma once

#include <string>
#include <string_view>
#include <vector>

class SeededRandom;

enum class NameIssue { None, Empty, TooShort, TooLong, InvalidCharacters, Blocked };

// Rules for player names, and random names.
namespace PlayerNames {
inline constexpr int MinLength = 3, MaxLength = 18; // allowed length of a player name, in visible characters
inline constexpr int PreferredLength = 16;          // random names are kept to this length if possible, in UTF-16 units
inline constexpr int MaxBytes = 255; // longest name in bytes: a character may carry any number of accents

bool IsAllowedChar(char32_t character);
std::string Clean(std::string_view raw);
NameIssue Validate(std::string_view name);
std::string IssueKey(NameIssue issue);
bool IsBlocked(std::string_view name);
std::string Random();
std::string Random(SeededRandom& random);
std::string RandomOtherThan(std::string_view previous);
std::vector<std::string> Words(std::string_view key);
void ResetStatics();
} // namespace PlayerNames
