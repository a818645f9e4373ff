/*
 * Follows both kinds of rewarded ad through a running game: one doubles the reward of a match, the
 * other gives kristal in the shop. Input goes through keys, events and buttons, and the wallet
 * shows what was paid. The frames between the steps give screens time to open and close.
 */
#include "engine/base/Clock.h"
#include "engine/ui/Label.h"
#include "game/ads/AdService.h"
#include "game/ads/MockAdOverlay.h"
#include "game/hud/HudView.h"
#include "game/menu/MainMenu.h"
#include "game/player/GuestAccount.h"
#include "game/player/PlayerWallet.h"
#include "game/player/progress/MatchRewards.h"
#include "game/scene/sound/Sfx.h"
#include "game/screens/shop/ShopPage.h"
#include "game/ui/UiButton.h"
#include "game/ui/UiPopup.h"
#include "tests/game/support/RunningGame.h"

#include <gtest/gtest.h>

namespace {
// Counts gem sounds while it exists. It detaches itself at the end, so that no pointer to a
// destroyed output remains.
struct Ears final : Sfx::Output {
    Ears() { Sfx::Attach(this); }
    ~Ears() override { Sfx::Attach(nullptr); }
    int Gems = 0;
    void Play(SfxId sound, float, float) override { Gems += sound == SfxId::Gem; }
    void PlayAt(SfxId, Vec3, float, float) override {}
};
} // namespace

// Watches an ad from the results screen to double the reward. Keys pressed during the ad must not reach the match.
TEST(AdRoad, DoublesTheRewardOfAMatch) {
    RunningGame game({"-adsfast", "-autoplay"});
    // A Wednesday: on weekends the match pays double experience, and the player's new level pays as well.
    Clock::FreezeUtc((std::int64_t{20740} * 24 + 12) * 3600 * 1000);
    ASSERT_TRUE(game.PlayUntil(RoundPhase::Results));
    game.Screen.Frame(90);
    ASSERT_TRUE(MatchRewards::Unshown);
    // Read after the match has ended, so the difference found later is the ad's share alone.
    const int paid = MatchRewards::Unshown->Damla, before = PlayerWallet::Damla();
    HudView& hud = game.Director().Hud();
    hud.Clicked.Double();
    game.Screen.Frame(30);
    ASSERT_TRUE(MockAdOverlay::IsOpen());

    for (const Key key : {Key::Enter, Key::R, Key::F1}) game.Screen.Strike(key);
    EXPECT_EQ(game.Round().Phase(), RoundPhase::Results);
    EXPECT_FALSE(UiPopups::AnyOpen());
    game.Screen.Strike(Key::Escape);
    EXPECT_TRUE(UiPopups::AnyOpen()); // asks whether to leave the ad early
    // Closes the question, not the ad, which runs on to its end.
    game.Screen.Strike(Key::Escape);
    game.Screen.Frame(90);
    EXPECT_TRUE(MockAdOverlay::Current()->RewardReady());
    // The reward is ready now, so the same key claims it without a question.
    game.Screen.Strike(Key::Escape);
    game.Screen.Frame(60);
    EXPECT_FALSE(MockAdOverlay::IsOpen());
    EXPECT_EQ(PlayerWallet::Damla(), before + paid);
    hud.Clicked.Double(); // the offer has been used already
    EXPECT_FALSE(MockAdOverlay::IsOpen());
    // Ignored during the ad, Enter now starts the next round.
    game.Screen.Strike(Key::Enter);
    EXPECT_EQ(game.Round().Phase(), RoundPhase::Countdown);
}

TEST(AdRoad, GivesKristalInTheShop) {
    RunningGame game({"-adsfast", "-offline"}, RunningGame::Beginning::Menu);
    MainMenu& menu = *MainMenu::Instance();
    ASSERT_TRUE(game.RunUntil(&AdService::Ready));
    ShopPage::Open(menu, ShopPage::CurrencyTab);
    game.Screen.Frame(60);
    // Finds the button anew at each call, so no reference to it is kept across frames.
    const auto offer = [&]() -> UiButton& {
        return *menu.CurrentPage()->Object().FindDeep("AdKristal")->Get<UiButton>();
    };
    const int before = PlayerWallet::Kristal();
    const Ears ears;
    for (int watched = 1; watched <= 3; ++watched) {
        // After each reward the button stays disabled until another ad can be shown.
        ASSERT_TRUE(game.RunUntil([&] { return offer().IsInteractable(); })) << watched;
        offer().Click();
        ASSERT_TRUE(game.RunUntil([] { return MockAdOverlay::Current() && MockAdOverlay::Current()->RewardReady(); }));
        MockAdOverlay::Current()->Claim();
        EXPECT_EQ(PlayerWallet::Kristal(), before + watched * AdService::FreeKristalAmount());
    }
    // Gives the gems of the last reward time to arrive and sound.
    game.Screen.Frame(150);
    EXPECT_GE(ears.Gems, 9); // at least three gems fly for each reward
    EXPECT_FALSE(offer().IsInteractable());
    EXPECT_EQ(offer().Label->Text(), "Come back tomorrow for more");
}
