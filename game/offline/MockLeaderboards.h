/*
 * Serves leaderboard pages and counts solo wins from one local file, reaching the store, the
 * options and the account through the owner.
 */
#pragma once

#include "game/backend/ILeaderboardService.h"

class MockBackend;
class SeededRandom;

// Leaderboards that rank the player among simulated rivals. Wins against bots count.
class MockLeaderboards final : public ILeaderboardService, public Tasks::Host {
public:
    static constexpr const char* FileName = "leaderboards.json";

    explicit MockLeaderboards(MockBackend& provider) : owner(provider) {}

    Task<LeaderboardPageData> GetPageAsync(std::string boardId, int limit, LeaderboardScope scope) override;
    Task<SoloMatchResult> ReportSoloMatchAsync(SoloMatchReport report) override;

private:
    double Score(std::string_view boardId, int index, SeededRandom& random) const;

    // Must outlive this object, which holds only a reference.
    MockBackend& owner;
};
