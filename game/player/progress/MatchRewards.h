#pragma once

#include "game/player/progress/PlayerLevel.h"

#include <memory>
#include <vector>

enum class GameModeKind;

// The local player's result in one round.
struct RoundOutcome {
    GameModeKind Kind{};
    int Placement = 0, Total = 0;
    bool Won = false, Survived = false;
    int Score = 0;
};

// What the player was paid for one match or tournament.
struct MatchReward {
    int Placement = 0, Total = 0;
    bool Won = false;
    int Xp = 0, BaseXp = 0;
    bool DoubleXp = false; // whether the event doubled the experience points
    bool Doubled = false;  // whether the player doubled the reward by watching an advertisement
    int Damla = 0, Kristal = 0;
    bool Tournament = false;
    int Rounds = 0;
    int XpBefore = 0, XpAfter = 0;
    std::vector<LevelReward> Levels;
    int SeasonPoints = 0, SeasonPointsBefore = 0, SeasonTierBefore = 0, SeasonTierAfter = 0;
};

namespace MatchRewards {
void Compute(int placement, int total, bool won, int& xp, int& damla);
// Counts a finished round in the statistics and pays its reward (`pays` is false for tournament rounds, which are paid
// at the end). Both are saved together: if the game is killed, no round is counted but left unpaid.
std::shared_ptr<MatchReward> Settle(const RoundOutcome& round, bool pays = true);
std::shared_ptr<MatchReward> Grant(int placement, int total, bool won);
void ComputeTournament(int placement, int total, int rounds, int& xp, int& damla, int& kristal);
std::shared_ptr<MatchReward> GrantTournament(int placement, int total, int rounds);
void Double(const std::shared_ptr<MatchReward>& reward);
void GrantSeasonPoints(MatchReward& reward, int points);

int CurrentWeek(); // number of the current week; weeks begin on Thursday, 00:00 UTC
int WeekWins();
int TotalWins();
// The latest match reward that the menu has not shown yet; null if there is none.
extern std::shared_ptr<MatchReward> Unshown;
void ResetStatics();
} // namespace MatchRewards
