/*
 * Checks the daily and weekly challenges from their choice to their payment. The lists follow from
 * the player id and the day, counted stats move their progress, and a finished challenge is
 * claimed once. Of() hands out the live list in the profile, so the tests can set progress and
 * claimed marks through it. Moving the clock with GoTo() replaces a list when its period has
 * changed, which drops the old progress.
 */
#include "game/player/PlayerWallet.h"
#include "game/player/progress/Challenges.h"
#include "game/player/progress/PlayerStats.h"
#include "game/player/progress/Progression.h"
#include "tests/game/player/PlayerTest.h"

#include <fmt/format.h>
#include <gmock/gmock.h>

namespace {
using testing::ElementsAre;

struct DayChallenges : PlayerTest {
    // The id takes part in the choice of challenges, so it must be fixed for the names expected
    // below to hold.
    DayChallenges() { Profile().Id = "g_0123456789abcdef0123456789abcdef"; }

    static std::vector<std::string> Names(ChallengePeriod period) {
        std::vector<std::string> names;
        for (const ChallengeState& state : Challenges::Of(period))
            names.push_back(fmt::format("{} {}", state.Id, state.Target));
        return names;
    }
    static ChallengeState& Daily(std::size_t index) { return Challenges::Of(ChallengePeriod::Daily)[index]; }
};
} // namespace

// Players must get the same challenges on all their devices.
TEST_F(DayChallenges, AreDecidedByThePlayerAndTheDay) {
    int changes = 0;
    Challenges::Changed.Add([&] { ++changes; });
    EXPECT_THAT(Names(ChallengePeriod::Daily), ElementsAre("matches 3", "race 1", "chest 1"));
    EXPECT_THAT(Names(ChallengePeriod::Weekly), ElementsAre("daily 5", "koth_points 150", "race_finish 5"));
    // The daily and the weekly list were both read, yet listeners hear about the new lists only
    // once.
    EXPECT_EQ(changes, 1);
    GoTo(20738, 0); // Monday of the same week
    EXPECT_THAT(Names(ChallengePeriod::Daily), ElementsAre("outfit 1", "hex_survive 1", "sumo 2"));
    // The new week begins at midnight on Monday, so the full seven days are left at that moment.
    EXPECT_EQ(Challenges::UntilWeeklyReset(), 7 * 86'400);
    GoTo(20744, 86'340); // Sunday of the same week, one minute before midnight
    EXPECT_THAT(Names(ChallengePeriod::Weekly), ElementsAre("daily 5", "koth_points 150", "race_finish 5"));
    EXPECT_EQ(Challenges::UntilWeeklyReset(), 60);
    GoTo(20745, 0);
    EXPECT_THAT(Names(ChallengePeriod::Weekly), ElementsAre("koth_points 150", "hex_survive 4", "abilities 50"));
}

TEST_F(DayChallenges, HaveAtMostOneModeAndAlwaysAnEasyTask) {
    for (int day = FirstDay; day < FirstDay + 400; ++day) {
        GoTo(day);
        for (const bool isRerolled : {false, true}) {
            // Taking day % 3 as the index replaces a challenge at each position in turn over the
            // 400 days.
            if (isRerolled) ASSERT_TRUE(Challenges::Reroll(&Daily(static_cast<std::size_t>(day % 3))));
            int modes = 0, easy = 0;
            std::set<std::string> ids;
            for (const ChallengeState& state : Challenges::Of(ChallengePeriod::Daily)) {
                modes += Stat::ModeOf(Challenges::Find(state.Id)->Stat).has_value();
                easy += state.Id == "matches" || state.Id == "sumo";
                ids.insert(state.Id);
            }
            ASSERT_LE(modes, 1) << day;
            ASSERT_EQ(ids.size(), 3u) << day;
            // A reroll may replace the easy task itself, so the rule holds only for the list as
            // first chosen.
            ASSERT_TRUE(easy > 0 || isRerolled) << day;
        }
        // The one reroll of the day is used up, whichever challenge is chosen now.
        EXPECT_FALSE(Challenges::Reroll(&Daily(0)));
    }
}

TEST_F(DayChallenges, ReportOnceWhenTheyAreDone) {
    Progression::Count(Stat::Matches, 2);
    GoTo(FirstDay + 1);
    // A negative amount takes nothing away: progress stays at 0, and the 2 that follows gives 2
    // and not 1.
    Progression::Count(Stat::Matches, -1);
    Progression::Count(Stat::Matches, 2); // counts for the new day only
    EXPECT_EQ(Daily(0).Progress, 2);
    Progression::Count(Stat::Matches, 50);
    Progression::Count(Stat::Matches, 50);
    // The progress stops at the target of 3 although 102 matches were counted on this day.
    EXPECT_EQ(Daily(0).Progress, 3);
    const std::vector<ChallengeState> completed = Challenges::TakeCompleted();
    ASSERT_EQ(completed.size(), 1u);
    EXPECT_EQ(completed[0].Id, "matches");
    // Taking the list also empties it, so a finished challenge is announced once.
    EXPECT_TRUE(Challenges::TakeCompleted().empty());
    EXPECT_FALSE(Challenges::Reroll(&Daily(0))); // a finished challenge cannot be replaced
}

TEST_F(DayChallenges, PayOnceAndABonusForAllThree) {
    ChallengeReward reward;
    EXPECT_FALSE(Challenges::Claim(&Daily(0), reward));
    EXPECT_FALSE(Challenges::Claim(nullptr, reward));
    // It is finished, unclaimed and has a known id. It is still refused, because a claim needs an
    // element of the lists themselves and not one that looks the same.
    ChallengeState stranger{"matches", 1, 1, false}; // a challenge that is not on any list
    EXPECT_FALSE(Challenges::Claim(&stranger, reward));
    EXPECT_EQ(reward, ChallengeReward());
    EXPECT_EQ(PlayerWallet::Damla(), 250);

    for (std::size_t index = 0; index < 3; ++index) {
        // The bonus stays closed until all three are claimed. Being finished is not enough.
        EXPECT_FALSE(Challenges::ClaimDailyBonus(reward));
        Daily(index).Progress = Daily(index).Target;
        EXPECT_TRUE(Challenges::Claim(&Daily(index), reward));
        EXPECT_FALSE(Challenges::Claim(&Daily(index), reward));
    }
    // With the three challenges claimed, what is left to claim is the bonus.
    EXPECT_EQ(Challenges::ClaimableCount(), 1);
    EXPECT_TRUE(Challenges::ClaimDailyBonus(reward));
    EXPECT_FALSE(Challenges::ClaimDailyBonus(reward));
    EXPECT_EQ(PlayerWallet::Damla(), 250 + 3 * 40 + 60);
    EXPECT_EQ(Profile().SeasonPoints, 3 * 30 + 20);
    // This makes 95, just below the 100 of level 2. No level reward mixes into the Damla checked
    // above.
    EXPECT_EQ(Profile().Xp, 3 * 25 + 20);

    ChallengeState& weekly = Challenges::Of(ChallengePeriod::Weekly)[1];
    weekly.Progress = weekly.Target;
    EXPECT_TRUE(Challenges::Claim(&weekly, reward));
    EXPECT_EQ(reward, Challenges::WeeklyReward);

    GoTo(FirstDay + 1, 0); // midnight, before the game has noticed the new day
    // The three claims belong to yesterday's list, so they must not open today's bonus.
    EXPECT_FALSE(Challenges::DailyBonusReady());
    EXPECT_FALSE(Challenges::ClaimDailyBonus(reward));
    // Yesterday's bonus has been paid, but that does not block today's once the new list is fully
    // claimed.
    for (ChallengeState& state : Challenges::Of(ChallengePeriod::Daily)) state.Claimed = true;
    EXPECT_TRUE(Challenges::ClaimDailyBonus(reward));
}
