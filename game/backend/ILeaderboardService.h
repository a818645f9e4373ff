#pragma once

#include "engine/base/Task.h"

#include <cstdint>
#include <string>
#include <vector>

// Whom to list: all players, those ranked next to the player, or friends.
enum class LeaderboardScope { Global, Around, Friends };

struct LeaderboardRow {
    int Rank = 0;
    std::string PlayerId;
    std::string Name;
    double Score = 0;
    std::string Metadata; // the player's look, as flat JSON
    bool IsMe = false;
};

struct LeaderboardPageData {
    std::string BoardId;
    LeaderboardScope Scope = LeaderboardScope::Global;
    std::string Period; // the server's name for the week or other period that the leaderboard covers
    std::int64_t ResetsUtc = 0;
    std::vector<LeaderboardRow> Rows;
    bool HasMe = false;
    LeaderboardRow Me; // the player's own row; only valid if HasMe is set
    int Total = 0;     // number of players on the leaderboard
    std::int64_t FetchedUtc = 0;
};

struct SoloMatchReport {
    std::string Mode;
    int Placement = 0;
    int Players = 0;
    int Seconds = 0;
};

struct SoloMatchResult {
    bool Counted = false;
    int Weekly = 0; // the player's new weekly score
    int Total = 0;
};

class ILeaderboardService {
public:
    virtual ~ILeaderboardService() = default;

    virtual Task<LeaderboardPageData> GetPageAsync(std::string boardId, int limit, LeaderboardScope scope) = 0;
    virtual Task<SoloMatchResult> ReportSoloMatchAsync(SoloMatchReport report) = 0;
};
