#pragma once

#include "engine/base/Task.h"

#include <string>
#include <string_view>

enum class LeaderboardScope;
struct LeaderboardPageData;
struct LeaderboardRow;

// One row of a leaderboard as shown on the screen.
struct LeaderboardEntry {
    int Rank = 0;
    std::string Name, PlayerId;
    int Score = 0;
    std::string Style, Color; // the player's creature class and colour
    bool IsPlayer = false;

    bool operator==(const LeaderboardEntry&) const = default;
};

// Leaderboards for wins and for matches against bots, each for this week and for all time.
namespace OnlineLeaderboards {
bool Available();
std::string BoardId(bool weekly, bool solo);
// Pages are cached for a minute. `force` skips the cache.
Task<LeaderboardPageData> FetchAsync(bool weekly, bool solo, LeaderboardScope scope, bool force);
void Invalidate();
LeaderboardEntry ToEntry(const LeaderboardRow& row);

// Reports the result of a match against bots. Matches on a server are ignored, because the server counts them itself.
void ReportMatch(std::string_view mode, int placement, int players, float seconds, bool onServer);
void NoteTournamentStart();
void ReportTournament(int placement, int players);

void ResetStatics();
} // namespace OnlineLeaderboards
