#pragma once

#include <string>
#include <string_view>
#include <vector>

class SeededRandom;

enum class NameIssue { None, Empty, TooShort, TooLong, InvalidCharacters, Blocked };

// What a player name may be.
namespace PlayerNames {
inline constexpr int MinLength = 3, MaxLength = 18; // characters as people see them
inline constexpr int PreferredLength = 16;          // UTF-16 units, for random names
inline constexpr int MaxBytes = 255;                // a character may carry any number of accents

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
