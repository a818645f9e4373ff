/*
 * Checks what a match or a tournament pays and how the payment reaches the profile. Compute() only
 * works out amounts, Grant() pays them and counts the result, and Settle() also records the match
 * in the stats. A granted reward stays available as an object, so that Double() can raise it
 * later. Level rewards are paid on top, so the wallet checks have to include them.
 */
#include "game/player/ModeCatalog.h"
#include "game/player/PlayerWallet.h"
#include "game/player/progress/DailyRewards.h"
#include "game/player/progress/MatchRewards.h"
#include "game/player/progress/PlayerStats.h"
#include "game/player/progress/Progression.h"
#include "tests/game/player/PlayerTest.h"

#include <gmock/gmock.h>

namespace {
struct Rewards : PlayerTest {};
} // namespace

TEST_F(Rewards, DependOnThePlace) {
    const struct {
        int Place, Total;
        bool Won;
        // Each player left behind adds 6 XP, 4 Damla and 2 points to a base of 20, 10 and 10.
        // Place 4 of 8 gives 20 + 4 * 6 = 44 XP. A win adds 40, 30 and 10.
        int Xp, Damla, Points;
    } matches[] = {{1, 8, true, 102, 68, 34}, {4, 8, false, 44, 26, 18},  {8, 8, false, 20, 10, 10},
                   {0, 8, false, 62, 38, 24}, {99, 8, false, 20, 10, 10}, {5, 0, false, 20, 10, 10}};
    for (const auto& each : matches) {
        int xp = 0, damla = 0;
        MatchRewards::Compute(each.Place, each.Total, each.Won, xp, damla);
        EXPECT_THAT((std::vector{xp, damla, Progression::MatchPoints(each.Place, each.Total, each.Won)}),
                    testing::ElementsAre(each.Xp, each.Damla, each.Points));
    }
    const struct {
        int Place, Rounds, Xp, Damla, Kristal, Points;
    } tournaments[] = {
        {1, 3, 265, 201, 3, 113}, {3, 3, 175, 125, 1, 85}, {5, 3, 105, 69, 0, 57}, {8, 0, 25, 15, 0, 15}};
    for (const auto& each : tournaments) {
        int xp = 0, damla = 0, kristal = 0;
        MatchRewards::ComputeTournament(each.Place, 8, each.Rounds, xp, damla, kristal);
        EXPECT_THAT((std::vector{xp, damla, kristal, Progression::TournamentPoints(each.Place, 8, each.Rounds)}),
                    testing::ElementsAre(each.Xp, each.Damla, each.Kristal, each.Points));
    }
}

TEST_F(Rewards, AreDoubledByTheEventAndOnceByAnAdvertisement) {
    LiveEvents::ForceDoubleXp = true;
    const auto reward = MatchRewards::Grant(1, 8, true);
    EXPECT_EQ(reward->BaseXp, 102);
    // The event doubles experience only, so the Damla checked below is still the plain 68.
    EXPECT_EQ(PlayerLevel::TotalXp(), 204);
    EXPECT_EQ(PlayerWallet::Damla(), 250 + 68 + 100); // the start balance, the reward, and 100 for reaching level 2
    MatchRewards::Double(reward);
    // The second call must change nothing. Experience went from 204 to 408 and would otherwise
    // reach 816.
    MatchRewards::Double(reward);
    EXPECT_EQ(reward->Xp, 408);
    EXPECT_EQ(reward->Damla, 136);
    EXPECT_EQ(reward->XpAfter, 408);
    EXPECT_EQ(reward->Levels.size(), 2u);
    // The doubled experience passes 240, where level 3 begins, and its reward adds the 125.
    EXPECT_EQ(PlayerWallet::Damla(), 250 + 2 * 68 + 100 + 125);
    EXPECT_EQ(MatchRewards::Unshown, reward);
    // Season points are not doubled, neither by the event nor by the advertisement.
    EXPECT_THAT((std::vector{reward->SeasonPoints, reward->SeasonPointsBefore, Profile().SeasonPoints}),
                testing::ElementsAre(34, 0, 34));
}

// Match and reward are saved together, so that a killed game cannot lose one of them.
TEST_F(Rewards, AreSavedTogetherWithTheMatch) {
    Progression::Init();
    std::vector<std::pair<int, int>> saved; // matches played in this mode, and experience
    // The listener reads the profile at the moment of each save, so a save between counting and
    // paying would show up as an extra pair.
    GuestAccount::Saved.Add([&] { saved.emplace_back(PlayerStats::Get("matches.race"), Profile().Xp); });
    EXPECT_EQ(MatchRewards::Settle({GameModeKind::Race, 2, 8, false, true, 0})->Damla, 34);
    // Second place leaves six players behind: 20 + 6 * 6 = 56 XP. One pair means one save.
    EXPECT_THAT(saved, testing::ElementsAre(std::pair(1, 56)));
    EXPECT_EQ(MatchRewards::Settle({GameModeKind::Race, 2, 8, false, true, 0}, false), nullptr);
    EXPECT_THAT(saved.back(), std::pair(2, 56)); // no reward: the tournament pays its own
}

TEST_F(Rewards, CountTheWinsOfAWeek) {
    constexpr int Thursday = FirstDay + 1; // the week for counting wins begins on Thursday
    MatchRewards::Grant(1, 8, true);
    // This is the last second of the old week, so both wins still belong to it.
    GoTo(Thursday - 1, 86'399);
    MatchRewards::GrantTournament(1, 8, 3);
    EXPECT_EQ(MatchRewards::WeekWins(), 2);
    GoTo(Thursday, 0);
    EXPECT_EQ(MatchRewards::WeekWins(), 0);
    MatchRewards::GrantTournament(2, 8, 0);
    EXPECT_EQ(MatchRewards::WeekWins(), 0);
    MatchRewards::Grant(1, 8, true);
    EXPECT_EQ(MatchRewards::WeekWins(), 1);
    EXPECT_EQ(MatchRewards::TotalWins(), 3);
    const PlayerProfile& profile = Profile();
    EXPECT_THAT(
        (std::vector{profile.Matches, profile.Tournaments, profile.Crowns, profile.Podiums, profile.BestPlacement}),
        testing::ElementsAre(6, 2, 1, 2, 1));
    EXPECT_EQ(PlayerStats::Get(Stat::Rounds), 4);
}
