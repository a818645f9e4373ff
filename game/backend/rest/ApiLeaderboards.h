/*
 * Declares a leaderboard service that returns its results as tasks and only refers to the session
 * it is given, so the session must outlive it.
 */
#pragma once

#include "game/backend/ILeaderboardService.h"

class ApiSession;

class ApiLeaderboards final : public ILeaderboardService, public Tasks::Host {
public:
    explicit ApiLeaderboards(const ApiSession& signedIn) : session(signedIn) {}

    Task<LeaderboardPageData> GetPageAsync(std::string boardId, int limit, LeaderboardScope scope) override;
    Task<SoloMatchResult> ReportSoloMatchAsync(SoloMatchReport report) override;

private:
    const ApiSession& session;
};
