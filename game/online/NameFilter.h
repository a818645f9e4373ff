#pragma once

#include <string_view>

// Keeps offensive names out of other players' sight.
namespace NameFilter {
// Nothing is blocked as long as the game ships no list of terms.
inline bool IsBlocked(std::string_view) { return false; }
} // namespace NameFilter
