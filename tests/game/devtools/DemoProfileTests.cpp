/*
 * Fills a guest's profile with demo progress and checks the result, including what the seeding
 * replaces and what it keeps. Seed changes the current profile in place, so the reference taken at
 * the start sees each change.
 */
#include "game/devtools/DemoProfile.h"

#include "game/player/progress/Challenges.h"
#include "game/player/progress/SeasonPass.h"
#include "tests/game/screens/ScreenPlayer.h"

#include <gtest/gtest.h>

TEST(DemoProfile, LooksLikeThatOfAnExperiencedPlayer) {
    const ScreenPlayer stage;
    PlayerProfile& profile = *GuestAccount::Current();
    profile.Norbles = {{"jelly", {0, 0, 2}, true, true}};
    // A friend who is already there must survive the seeding; two are added only to an empty list,
    // as the end of the test shows.
    profile.Friends = {{.Name = "Deniz"}};
    for (int time = 0; time < 2; ++time) { // doing it twice gives the same profile
        DemoProfile::Seed();
        ASSERT_EQ(profile.Norbles.size(), 4u);
        EXPECT_EQ(profile.Norbles[0].Counts, (std::vector{3, 0, 0, 0, 0}));
        EXPECT_EQ(profile.Style, "galaxy");
        EXPECT_EQ(profile.Hat, "hat.top_hat");
        EXPECT_EQ(profile.Kristal, 520);
        EXPECT_EQ(profile.Friends.size(), 1u);
        EXPECT_EQ(SeasonPass::Tier(), 5);
        EXPECT_EQ(SeasonPass::ClaimableCount(), 2);
        const auto& daily = profile.DailyChallenges;
        EXPECT_TRUE(daily[0].Done());
        // Whole numbers round down here: a target of 5 gives a progress of 2.
        EXPECT_EQ(daily[1].Progress, daily[1].Target / 2);
        EXPECT_EQ(daily[2].Progress, 0);
        // The profile has 60% of this challenge, which completes a target of 1.
        const int ofTheWeek = profile.WeeklyChallenges[0].Done() ? 1 : 0;
        EXPECT_EQ(Challenges::ClaimableCount(), 1 + ofTheWeek);
    }
    profile.Friends.clear();
    DemoProfile::Seed();
    EXPECT_EQ(profile.Friends.size(), 2u);
}
