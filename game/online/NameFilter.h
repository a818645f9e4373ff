#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

// Keeps offensive names out of other players' sight, also those that hide behind digits, dots and accents.
// Its terms ship as a text: resources/Quorbel/Safety/blocked_names.txt tells how they are written.
namespace NameFilter {
inline constexpr std::string_view ResourcePath = "Quorbel/Safety/blocked_names";

bool IsBlocked(std::string_view name);
std::optional<std::string> BlockedTerm(std::string_view name); // the first one found
std::vector<std::string> SelfTest();                           // what the shipped terms get wrong

void ResetStatics();
} // namespace NameFilter
