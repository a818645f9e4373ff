/*
 * Checks that progress rewards are paid once, and that the counters on the home screen agree with
 * the player's account in the end. Rewards are booked at once but fly to their counters
 * afterwards, so the shown numbers lag behind for a while. The tests therefore claim something,
 * look at the account right away, wait, and finish with ExpectCountersToBeRight. The fixture's
 * stage and menu are shared by the helpers, and page objects are valid only while their page is
 * open.
 */
#include "game/menu/MainMenu.h"
#include "game/menu/home/HomeScreen.h"
#include "game/player/PlayerWallet.h"
#include "game/player/cosmetics/CosmeticCatalog.h"
#include "game/player/progress/Achievements.h"
#include "game/player/progress/Challenges.h"
#include "game/player/progress/PlayerLevel.h"
#include "game/player/progress/PlayerStats.h"
#include "game/player/progress/SeasonPass.h"
#include "game/screens/progress/AchievementsView.h"
#include "game/screens/progress/ChallengesView.h"
#include "game/screens/progress/ProgressionPage.h"
#include "game/screens/progress/SeasonTrackView.h"
#include "game/screens/reveals/NorbleReveal.h"
#include "game/screens/rewards/CurrencyPill.h"
#include "game/screens/rewards/ProfileChip.h"
#include "game/screens/rewards/ProgressionUi.h"
#include "game/screens/rewards/SeasonBanner.h"
#include "game/ui/UiPopup.h"
#include "game/ui/UiRoot.h"
#include "tests/game/screens/ScreenPlayer.h"

#include <gtest/gtest.h>

namespace {
// A player on the home screen. Once nothing moves any more, the counters must show what the player owns.
struct ProgressOnScreen : testing::Test {
    ProgressOnScreen() {
        PlayerLevel::AddXp(PlayerLevel::MaxXp / 2); // high enough that new levels pay nothing
        menu.Show(true);
    }

    ProgressionPage& Open(ProgressionPage::Tab tab) {
        ProgressionPage::Open(menu, tab);
        stage.Run(1);
        return *static_cast<ProgressionPage*>(menu.CurrentPage());
    }
    // The result refers to an entry of the stored list, so a test can watch Claimed change later.
    // It must not be used after that list has been replaced.
    static ChallengeState& Finish(ChallengePeriod period, std::size_t index) {
        ChallengeState& state = Challenges::Of(period)[index];
        state.Progress = state.Target;
        Challenges::Changed();
        return state;
    }
    void Wait() { stage.Run(3); } // until all rewards have arrived
    // The first wait lets rewards land while the page is open, the second lets the home screen
    // catch up after it closes. Currency counters are compared with a small tolerance because they
    // are shown as fractions while they count; XP and points must match exactly.
    void ExpectCountersToBeRight() {
        Wait();
        menu.ClosePage();
        Wait();
        const HomeScreen& home = menu.Home();
        EXPECT_NEAR(home.PillOf(Currency::Damla).Shown(), PlayerWallet::Damla(), 0.1f);
        EXPECT_NEAR(home.PillOf(Currency::Kristal).Shown(), PlayerWallet::Kristal(), 0.1f);
        EXPECT_EQ(home.Profile().ShownXp(), PlayerLevel::TotalXp());
        EXPECT_EQ(home.Season().ShownPoints(), SeasonPass::Points());
    }

    // Declared before the menu, which needs the stage's user interface and player when it is
    // created.
    ScreenPlayer stage;
    MainMenu& menu = MainMenu::Create(UiRoot::Host());
};
} // namespace

TEST_F(ProgressOnScreen, CelebrationEndsAfterItsLastPart) {
    int done = 0;
    const auto celebrate = [&](const RewardDef::Granted& granted) {
        ProgressionUi::Celebrate(&menu, granted, {}, [&] { ++done; });
    };
    // An empty reward calls the callback before Celebrate returns, without a frame.
    celebrate({});
    EXPECT_EQ(done, 1) << "nothing to wait for";

    // Celebrate only shows a reward, so the account is filled first. The counter then holds the
    // 1000 back until they arrive.
    PlayerWallet::Add(Currency::Damla, 1000);
    PlayerLevel::AddXp(50);
    celebrate({.Damla = 1000, .Xp = 50, .Cosmetic = CosmeticCatalog::OfSlot(CosmeticSlot::Hat).front()});
    EXPECT_EQ(menu.Home().PillOf(Currency::Damla).Shown(), PlayerWallet::Damla() - 1000);
    stage.Run(3);
    EXPECT_EQ(done, 1) << "the new hat is still being admired";
    // The popup with the hat is the last part. Closing it lets the second callback come, which
    // raises the count to 2.
    UiPopups::CloseTop();
    ExpectCountersToBeRight();
    EXPECT_EQ(done, 2);
}

TEST_F(ProgressOnScreen, AMatchEndsACelebrationCompletely) {
    PlayerWallet::Add(Currency::Damla, 500);
    ProgressionUi::Celebrate(&menu, {.Damla = 500}, {});
    // Short enough that the reward is still in the air when the menu is hidden.
    stage.Run(0.3f);
    menu.Hide();
    stage.Run(1);
    menu.Show(true);
    EXPECT_EQ(menu.FlightLayer().Object().ChildCount(), 0);
    ExpectCountersToBeRight();
}

TEST_F(ProgressOnScreen, ChallengesPayOnceAndInOrder) {
    // The weekly challenge is finished first and is also paid first. The daily one stays unclaimed
    // until the flight is over.
    Finish(ChallengePeriod::Weekly, 1);
    const ChallengeState& daily = Finish(ChallengePeriod::Daily, 2);
    ProgressionPage& page = Open(ProgressionPage::ChallengesTab);
    const int before = PlayerWallet::Damla();
    EXPECT_TRUE(page.Challenges().ClaimFirstReady());
    // While rewards fly, the call returns true but pays nothing, as the unchanged daily challenge
    // and the wallet show. It returns false only when nothing is left to claim.
    EXPECT_TRUE(page.Challenges().ClaimFirstReady()) << "there is another one, but rewards are still flying";
    EXPECT_FALSE(daily.Claimed);
    EXPECT_EQ(PlayerWallet::Damla(), before + Challenges::WeeklyReward.Damla);
    Wait();
    EXPECT_TRUE(page.Challenges().ClaimFirstReady());
    EXPECT_TRUE(daily.Claimed);
    EXPECT_FALSE(page.Challenges().ClaimFirstReady());
    ExpectCountersToBeRight();
}

TEST_F(ProgressOnScreen, AnAnswerIsForTheChallengeInTheQuestion) {
    Open(ProgressionPage::ChallengesTab);
    std::vector<ChallengeState>& today = Challenges::Of(ChallengePeriod::Daily);
    // The ids are copied, because the swap below exchanges the entries themselves.
    const std::string asked = today[0].Id, other = today[1].Id;
    SceneObject& row = *menu.CurrentPage()->Object().FindDeep("Daily")->Find("Row0");
    stage.Tap(*row.Find("Reroll"));
    stage.Run(0.5f);
    ASSERT_TRUE(UiPopups::Top());
    std::swap(today[0], today[1]); // the list was reloaded in another order
    stage.Tap(*UiPopups::Top()->Footer().Object().Find("Button1"));
    stage.Run(0.5f);
    // After the swap the challenge in question is at index 1. Going by the old row would have
    // replaced index 0, so that one must be untouched.
    EXPECT_EQ(today[0].Id, other);
    EXPECT_NE(today[1].Id, asked);
}

TEST_F(ProgressOnScreen, AllReachedSeasonRewardsCanBeClaimedAtOnce) {
    // Exactly enough points for tier 3, which makes the free rewards of tiers 1 to 3 claimable.
    SeasonPass::AddPoints(SeasonPass::Def().PointsToTier(3));
    ProgressionPage& page = Open(ProgressionPage::SeasonTab);
    EXPECT_EQ(SeasonPass::ClaimableCount(), 3);
    page.Season().ClaimTier(1, false);
    // The second claim comes too early and is ignored, so 3 - 1 = 2 rewards remain.
    page.Season().ClaimTier(2, false); // while the first reward is still on its way
    EXPECT_EQ(SeasonPass::ClaimableCount(), 2);
    Wait();
    page.Season().ClaimAll();
    EXPECT_EQ(SeasonPass::ClaimableCount(), 0);
    EXPECT_TRUE(page.Season().Busy());
    // Each round gives a reveal time to appear and play, then closes it, as the track stays busy
    // until then. Three rounds are enough for the rewards of three tiers, and a round without a
    // reveal does no harm.
    for (int egg = 0; egg < 3; ++egg) { // there may be eggs among the rewards
        Wait();
        Wait();
        if (NorbleReveal::Current()) NorbleReveal::Current()->Back();
    }
    Wait();
    EXPECT_FALSE(page.Season().Busy());
    ExpectCountersToBeRight();
}

TEST_F(ProgressOnScreen, PremiumTrackHasTheShownPrice) {
    const int price = SeasonPass::Def().PremiumKristal;
    ProgressionPage& page = Open(ProgressionPage::SeasonTab);
    const auto buy = [&] {
        page.Season().ClaimTier(20, true); // this tier is locked, so the game offers the premium track
        stage.Run(0.5f);
        ASSERT_TRUE(UiPopups::Top());
        stage.Tap(*UiPopups::Top()->Footer().Object().Find("Button1"));
        stage.Run(0.5f);
    };
    // One short of the price: the purchase must fail and leave a message open.
    PlayerWallet::Set(Currency::Kristal, price - 1);
    buy();
    EXPECT_FALSE(SeasonPass::Premium());
    ASSERT_TRUE(UiPopups::Top()) << "it says what is missing";
    // The message has to go, or the next purchase could find it on top instead of its own
    // question.
    UiPopups::CloseAll();
    stage.Run(0.5f);
    // The 7 left over prove that exactly the shown price was taken.
    PlayerWallet::Set(Currency::Kristal, price + 7);
    buy();
    EXPECT_TRUE(SeasonPass::Premium());
    EXPECT_EQ(PlayerWallet::Kristal(), 7);
    ExpectCountersToBeRight();
}

TEST_F(ProgressOnScreen, AchievementsPayOneTierAtATime) {
    PlayerStats::Count(Stat::Dashes, 1000); // enough for two tiers
    ProgressionPage& page = Open(ProgressionPage::AchievementsTab);
    const int before = PlayerWallet::Kristal();
    EXPECT_TRUE(page.Achievements().ClaimFirstReady());
    // Two tiers are reached, but the first claim pays only the amount of the first tier.
    EXPECT_EQ(PlayerWallet::Kristal(), before + Achievements::KristalPerTier[0]);
    Wait();
    EXPECT_TRUE(page.Achievements().ClaimFirstReady());
    Wait();
    EXPECT_EQ(Achievements::ClaimedTiers(*Achievements::Find("dashes")), 2);
    ExpectCountersToBeRight();
}
