/*
 * Checks how experience becomes a level, what each new level pays and which colours it opens.
 * Split() and LevelOf() are plain calculations on a number, while AddXp() changes the profile,
 * tells listeners and hands out the rewards. Writing Xp directly skips the rewards, which the
 * colour test uses to reach a level without them.
 */
#include "game/player/PlayerLook.h"
#include "game/player/PlayerWallet.h"
#include "game/player/cosmetics/CosmeticCatalog.h"
#include "game/player/cosmetics/SkinCatalog.h"
#include "game/player/progress/PlayerLevel.h"
#include "tests/game/player/PlayerTest.h"

#include <gmock/gmock.h>

namespace {
struct Levels : PlayerTest {};
} // namespace

TEST(PlayerLevel, GrowsWithExperience) {
    const struct {
        int Xp, Level, Into, Needed;
        // Level 1 takes 100 XP and each further level 40 more than the one before. With 170 XP,
        // 100 are used up and 70 of the next 140 are reached, which is half. Negative experience
        // counts as 0.
        float Progress;
    } cases[] = {{-5, 1, 0, 100, 0},       {99, 1, 99, 100, 0.99f},        {100, 2, 0, 140, 0},
                 {170, 2, 70, 140, 0.5f},  {2340, 10, 0, 460, 0},          {74'339, 59, 2419, 2420, 2419 / 2420.0f},
                 {74'340, 60, 0, 2460, 0}, {50'000'000, 60, 2460, 2460, 1}};
    for (const auto& each : cases) {
        int level = 0, into = 0, needed = 0;
        PlayerLevel::Split(each.Xp, level, into, needed);
        EXPECT_EQ(PlayerLevel::LevelOf(each.Xp), each.Level) << each.Xp;
        EXPECT_THAT((std::vector{level, into, needed}), testing::ElementsAre(each.Level, each.Into, each.Needed));
        EXPECT_FLOAT_EQ(PlayerLevel::ProgressOf(each.Xp), each.Progress) << each.Xp;
    }
}

TEST_F(Levels, PayForEveryLevelReached) {
    int changes = 0;
    PlayerLevel::Changed.Add([&](int before, int after) { changes += after - before; });
    const std::vector<LevelReward> rewards = PlayerLevel::AddXp(640); // reaches level 5
    // One call passes levels 2 to 5, and each of them pays its own reward.
    ASSERT_EQ(rewards.size(), 4u);
    EXPECT_EQ(rewards[0].Colors[0]->Id, "green");
    EXPECT_EQ(rewards[0].Cosmetics[0]->Id, "hat.party");
    EXPECT_EQ(changes, 640);
    EXPECT_EQ(PlayerWallet::Damla(), 250 + 100 + 125 + 150 + 175);
    EXPECT_EQ(PlayerWallet::Kristal(), 20 + 10);
    EXPECT_THAT(Profile().Cosmetics, testing::UnorderedElementsAre("hat.party", "mouth.big", "skin.dots", "eyes.dot"));

    EXPECT_TRUE(PlayerLevel::AddXp(-5).empty());
    Profile().Xp = 49'999'995;
    // Adding this amount to an int would overflow, so the sum must be limited before it is stored.
    // Only the 5 points up to the maximum are added and reported, which turns 640 into 645.
    PlayerLevel::AddXp(std::numeric_limits<int>::max());
    EXPECT_EQ(PlayerLevel::TotalXp(), 50'000'000);
    EXPECT_EQ(changes, 645);
}

TEST_F(Levels, UnlockColours) {
    int changes = 0;
    PlayerLook::Changed.Add([&] { ++changes; });
    Profile().Xp = 3299; // one point short of level 12
    EXPECT_FALSE(PlayerLook::SetColor("red"));
    EXPECT_FALSE(PlayerLook::SetColor("octarine"));
    Profile().Xp = 3300;
    EXPECT_TRUE(PlayerLook::SetColor("red"));
    // Choosing the worn colour again succeeds but is no change, so listeners are not told a second
    // time.
    EXPECT_TRUE(PlayerLook::SetColor("red"));
    EXPECT_EQ(changes, 1);
    EXPECT_EQ(PlayerLook::Accent(), (Color{1, 0.2f, 0.3f}));

    // With 240 XP the player is at level 3. The colour is saved in this state and has to be
    // corrected when the profile is loaded.
    Profile().Xp = 240;
    GuestAccount::Save();
    Restart();
    EXPECT_EQ(PlayerLook::ColorId(), "blue"); // the saved colour needs a higher level
}
