/*
 * Checks the widgets that show rewards after a match: counters, level display, season banner,
 * reward banner and flying pieces. The counting widgets share one idea: while held they show a
 * number of their own, and once released they move gradually to the player's real value. Tests
 * therefore change the saved value first, then run the stage and compare what is shown. The
 * remaining tests cover when flights report their landings, and the texts and positions in the
 * reward banner.
 */
#include "engine/base/Random.h"
#include "engine/ui/Canvas.h"
#include "game/player/PlayerWallet.h"
#include "game/player/progress/MatchRewards.h"
#include "game/player/progress/PlayerLevel.h"
#include "game/player/progress/SeasonPass.h"
#include "game/screens/rewards/CurrencyPill.h"
#include "game/screens/rewards/ProfileChip.h"
#include "game/screens/rewards/RewardBanner.h"
#include "game/screens/rewards/RewardFlight.h"
#include "game/screens/rewards/SeasonBanner.h"
#include "game/ui/Ui.h"
#include "game/ui/text/Loc.h"
#include "tests/game/screens/ScreenPlayer.h"

#include <gtest/gtest.h>

namespace {
struct RewardsOnScreen : testing::Test {
    ScreenPlayer stage;
    // Has to stay below the stage, because members are initialised in the order of their
    // declaration.
    RectTransform& page = UiStage::Page();

    // The path must exist and carry a label, since neither lookup is checked for null.
    static std::string TextOf(const SceneObject& object, std::string_view path) {
        return object.Find(path)->Get<Label>()->Text();
    }
};
} // namespace

TEST_F(RewardsOnScreen, CounterShowsEveryArrivingPieceThenTheWallet) {
    PlayerWallet::Set(Currency::Damla, 200);
    CurrencyPill& pill = CurrencyPill::Create("Damla", page, Currency::Damla, {.Size = {196, 0}});
    // From here on the counter shows 100 although the wallet already has 200.
    pill.Hold(100);
    EXPECT_EQ(TextOf(pill.Object(), "Amount"), "100");
    // Four pieces of 12.5 make 50, so the counter ends at 150. Rounding each piece would give 148
    // or 152 instead.
    for (int piece = 0; piece < 4; ++piece) pill.AddHeld(12.5f);
    stage.Run(3);
    EXPECT_EQ(TextOf(pill.Object(), "Amount"), "150");
    pill.Release();
    pill.AddHeld(500); // ignored, because the counter was released
    stage.Run(3);
    EXPECT_EQ(TextOf(pill.Object(), "Amount"), "200");
}

TEST_F(RewardsOnScreen, CounterMovesGraduallyToTheNewBalance) {
    PlayerWallet::Set(Currency::Kristal, 100);
    CurrencyPill& pill = CurrencyPill::Create("Kristal", page, Currency::Kristal, {.Size = {168, 0}});
    PlayerWallet::Set(Currency::Kristal, 1000);
    stage.Frame();
    // The gap is 900 and the speed is five times the gap, hence 4500 per second in the first
    // frame.
    EXPECT_NEAR(pill.Shown(), 100 + 4500 * UiStage::FrameTime, 1);
    // The last step is only 9 at the very top of the range. The counter must still arrive exactly,
    // so there is no tolerance here.
    for (const int balance : {1000, PlayerWallet::MaxBalance - 9, PlayerWallet::MaxBalance}) {
        PlayerWallet::Set(Currency::Kristal, balance);
        stage.Run(5);
        EXPECT_EQ(pill.Shown(), balance);
    }
}

TEST_F(RewardsOnScreen, LevelDisplayCountsUpAndReportsANewLevelOnce) {
    ProfileChip& chip = ProfileChip::Create(page, {});
    std::vector<int> levels;
    chip.LevelReached.Add([&](int level) { levels.push_back(level); });
    // Enough for two new levels and 5 points more, which puts the player on level 3.
    const int gained = PlayerLevel::XpToNext(1) + PlayerLevel::XpToNext(2) + 5;
    // Must come before the experience is added, or the display would start following it.
    chip.Hold(0);
    PlayerLevel::AddXp(gained);
    stage.Run(2);
    EXPECT_EQ(chip.ShownXp(), 0) << "held";
    chip.AnimateFrom(0, 1);
    stage.Run(0.5f);
    EXPECT_GT(chip.ShownXp(), 0);
    EXPECT_LT(chip.ShownXp(), gained);
    stage.Run(1);
    EXPECT_EQ(chip.ShownXp(), gained);
    // Both levels are passed in one go, yet each has to be reported once and in order.
    EXPECT_EQ(levels, (std::vector{2, 3}));
    EXPECT_EQ(TextOf(chip.Object(), "Content/LevelStar/Level"), "3");

    // There is nothing to count up, but the display must still follow later changes.
    chip.AnimateFrom(gained, 1);
    stage.Run(0.2f);
    // Added only 0.2 seconds after the call, while a count of one second could still be under way.
    PlayerLevel::AddXp(10);
    stage.Run(2);
    EXPECT_EQ(chip.ShownXp(), gained + 10);

    // As when another player with less experience has taken over.
    chip.AnimateFrom(5000, 1);
    // The starting number is above the real one, so the display has to come down to it rather than
    // stay at 5000.
    stage.Run(1.5f);
    EXPECT_EQ(chip.ShownXp(), gained + 10);
}

TEST_F(RewardsOnScreen, BannerCatchesUpWhenReleased) {
    SeasonPass::AddPoints(100);
    SeasonBanner& banner = SeasonBanner::Create(page, {.Size = {238, 104}});
    // The banner shows 10 of the 100 points until it is released.
    banner.Hold(10);
    stage.Run(1);
    EXPECT_EQ(banner.ShownPoints(), 10);
    banner.Release();
    stage.Run(2);
    EXPECT_EQ(banner.ShownPoints(), 100);
    EXPECT_EQ(TextOf(banner.Object(), "Content/Tier/Number"), std::to_string(SeasonPass::Tier()));
}

TEST_F(RewardsOnScreen, FlightReportsEveryLandingAndItsEnd) {
    RectTransform& target = Ui::CreateRect("Target", page, {.Position = {500, 300}, .Size = {50, 50}});
    int landed = 0, done = 0;
    RewardFlight::Launch(
        page, {UiArt::Star(), 12, 50}, {-100, -50}, target, [&] { ++landed; },
        [&] {
            // Checked inside the callback, because the end may be reported only after the last
            // piece has landed.
            EXPECT_EQ(landed, 12);
            ++done;
        });
    stage.Run(0.7f);
    EXPECT_EQ(landed, 0);
    stage.Run(1);
    EXPECT_EQ(landed, 12);
    EXPECT_EQ(done, 1);
    // A finished flight removes its own object from the page.
    EXPECT_FALSE(page.Object().Find("RewardFlight"));
}

TEST_F(RewardsOnScreen, AClearedFlightReportsNothing) {
    RectTransform& target = Ui::CreateRect("Target", page, {});
    int landed = 0;
    // Two flights of five pieces. The first landing clears both, so one landing is counted instead
    // of ten and neither flight reports its end.
    for (int flight = 0; flight < 2; ++flight)
        RewardFlight::Launch(
            page, {UiArt::Star(), 5, 50}, {}, target,
            [&] {
                ++landed;
                RewardFlight::ClearAll(page); // called while the flight itself is being updated
            },
            [] { ADD_FAILURE() << "it was cleared away"; });
    RewardBanner::Show(page, {.Placement = 1, .Total = 8, .Won = true});
    stage.Run(3);
    EXPECT_EQ(landed, 1);
    // The target, the flights and the banner were all put on this page; a single child may be left
    // after the clearing.
    EXPECT_EQ(page.Object().ChildCount(), 1);
}

TEST_F(RewardsOnScreen, BannerUsesThePlayersLanguage) {
    Loc::SetLanguage("zh", false);
    // The language is set beforehand, because the text is read right after creation without
    // running a frame.
    RewardBanner& banner = RewardBanner::Show(page, {.Placement = 1, .Total = 8, .Xp = 1250});
    EXPECT_EQ(TextOf(banner.Object(), "Xp/Text"), "+1,250 经验");
}

TEST_F(RewardsOnScreen, BannerShowsItsRewardsSideBySide) {
    MatchReward reward{.Placement = 3, .Total = 8, .Xp = 40, .Damla = 0};
    RewardBanner& two = RewardBanner::Show(page, reward);
    EXPECT_EQ(TextOf(two.Object(), "Ribbon/Title"), "3rd out of 8");
    // Drops are shown even when there are none, while crystals and season points get a place only
    // above zero.
    EXPECT_EQ(TextOf(two.Object(), "Damla/Text"), "+0");
    // Two rewards stand at x = -116 and 116. With the offset of 60 the point lies at (-176, 22).
    EXPECT_EQ(two.DamlaPoint(), Vec2(-116 - 60, 40 - 18));
    // Without crystals, their point falls back to that of the drops.
    EXPECT_EQ(two.KristalPoint(), two.DamlaPoint());
    EXPECT_EQ(two.SeasonPoint(), Vec2(116 - 40, 40 - 18));

    reward.Kristal = 2;
    reward.SeasonPoints = 30;
    RewardBanner& four = RewardBanner::Show(page, reward);
    // Four rewards need a wider row, from -228 to 228, so the outer points move to -288 and 188.
    EXPECT_EQ(four.DamlaPoint().x, -228 - 60);
    EXPECT_EQ(four.SeasonPoint().x, 228 - 40);

    four.Dismiss();
    stage.Run(0.4f);
    // Only the dismissed banner goes away; showing the second one had not removed the first.
    EXPECT_EQ(page.Object().ChildCount(), 1);
}
