#pragma once

#include <string_view>

// Tells the leaderboards how a match ended. Offline nobody is told.
namespace OnlineLeaderboards {
inline void ReportMatch(std::string_view /*mode*/, int /*placement*/, int /*players*/, float /*seconds*/,
                        bool /*onServer*/) {}
inline void ReportTournament(int /*placement*/, int /*players*/) {}
} // namespace OnlineLeaderboards
