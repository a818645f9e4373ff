#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

// Detects offensive names, even when disguised with digits, dots or accents. The blocked terms and their format are in
// resources/Quorbel/Safety/blocked_names.txt.
namespace NameFilter {
inline constexpr std::string_view ResourcePath = "Quorbel/Safety/blocked_names";

bool IsBlocked(std::string_view name);
std::optional<std::string> BlockedTerm(std::string_view name); // the first blocked term found in the name
std::vector<std::string> SelfTest(); // checks the filter with test names; returns those it judges wrongly

void ResetStatics();
} // namespace NameFilter
