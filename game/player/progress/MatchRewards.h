#pragma once

#include "game/player/ModeCatalog.h"
#include "game/player/progress/PlayerLevel.h"

#include <memory>
#include <vector>

// How a round ended for the player.
struct RoundOutcome {
    GameModeKind Kind{};
    int Placement = 0, Total = 0;
    bool Won = false, Survived = false;
    int Score = 0;
};

// One payout.
struct MatchReward {
    int Placement = 0, Total = 0;
    bool Won = false;
    int Xp = 0, BaseXp = 0;
    bool DoubleXp = false; // the event doubled it
    bool Doubled = false;  // an advertisement did, once
    int Damla = 0, Kristal = 0;
    bool Tournament = false;
    int Rounds = 0;
    int XpBefore = 0, XpAfter = 0;
    std::vector<LevelReward> Levels;
    int SeasonPoints = 0, SeasonPointsBefore = 0, SeasonTierBefore = 0, SeasonTierAfter = 0;
};

namespace MatchRewards {
void Compute(int placement, int total, bool won, int& xp, int& damla);
// Counts a finished round and pays for it, unless its tournament does that in the end. It is one save: a program that
// is killed between two of them would have counted the match and never paid for it.
std::shared_ptr<MatchReward> Settle(const RoundOutcome& round, bool pays = true);
std::shared_ptr<MatchReward> Grant(int placement, int total, bool won);
void ComputeTournament(int placement, int total, int rounds, int& xp, int& damla, int& kristal);
std::shared_ptr<MatchReward> GrantTournament(int placement, int total, int rounds);
void Double(const std::shared_ptr<MatchReward>& reward);
void GrantSeasonPoints(MatchReward& reward, int points);

int CurrentWeek(); // weeks turn on Thursdays, 00:00 UTC
int WeekWins();
int TotalWins();
// The last payout that the menu has not shown yet.
extern std::shared_ptr<MatchReward> Unshown;
void ResetStatics();
} // namespace MatchRewards
