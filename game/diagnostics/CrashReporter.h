#pragma once

#include <string>
#include <string_view>
#include <vector>

// What the player did last, for the day when the game fails. So far the trail stays in memory.
namespace CrashReporter {
inline constexpr std::size_t MaxBreadcrumbs = 40;

// From any thread. An empty text leaves none.
void Breadcrumb(std::string_view text);
// "12.3 popup:Alert": seconds since the start, then the text; the oldest first.
std::vector<std::string> Breadcrumbs();
void ResetStatics();
} // namespace CrashReporter
