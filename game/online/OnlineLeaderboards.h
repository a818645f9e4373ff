#pragma once

#include "engine/base/Task.h"

#include <string>
#include <string_view>

enum class LeaderboardScope;
struct LeaderboardPageData;
struct LeaderboardRow;

// One line of a board, as it is shown.
struct LeaderboardEntry {
    int Rank = 0;
    std::string Name, PlayerId;
    int Score = 0;
    std::string Style, Color; // the creature's
    bool IsPlayer = false;

    bool operator==(const LeaderboardEntry&) const = default;
};

// The boards of wins and of matches against bots, of this week and of all time.
namespace OnlineLeaderboards {
bool Available();
std::string BoardId(bool weekly, bool solo);
// A page is kept for a minute, unless the newest is asked for.
Task<LeaderboardPageData> FetchAsync(bool weekly, bool solo, LeaderboardScope scope, bool force);
void Invalidate();
LeaderboardEntry ToEntry(const LeaderboardRow& row);

// A server counts its matches itself.
void ReportMatch(std::string_view mode, int placement, int players, float seconds, bool onServer);
void NoteTournamentStart();
void ReportTournament(int placement, int players);

void ResetStatics();
} // namespace OnlineLeaderboards
