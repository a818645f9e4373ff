#pragma once

#include "engine/base/Task.h"

#include <optional>
#include <string>
#include <string_view>

// What the checks call and the game does not have yet. Such a check fails. Each piece goes when the real one comes.
namespace NotYet {
enum class Page { Friends, Leaderboard };

namespace MainMenu {
inline void OpenPage(Page) {}
inline void ClosePage() {}
} // namespace MainMenu
namespace LeaderboardPage {
inline bool IsLoaded() { return true; }
} // namespace LeaderboardPage
} // namespace NotYet
