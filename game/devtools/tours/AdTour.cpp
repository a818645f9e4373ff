#include "game/ads/MockAdOverlay.h"
#include "game/core/RoundManager.h"
#include "game/devtools/tours/Tours.h"
#include "game/director/GameBootstrap.h"
#include "game/director/MatchFlow.h"
#include "game/hud/HudView.h"
#include "game/menu/MainMenu.h"
#include "game/player/ModeCatalog.h"
#include "game/screens/shop/ShopPage.h"
#include "game/social/account/PrivacyConsentPopup.h"
#include "game/social/settings/SettingsPopup.h"
#include "game/ui/UiButton.h"
#include "game/ui/UiPopup.h"
#include "game/ui/UiTabs.h"
#include "game/ui/UiToasts.h"

namespace {
constexpr float LongestAd = 8, LongestMatch = 120; // seconds

bool IsAdOver() { return !MockAdOverlay::IsOpen() || MockAdOverlay::Current()->RewardReady(); }

void ClaimAd() {
    if (MockAdOverlay* ad = MockAdOverlay::Current()) ad->Claim();
}
} // namespace

// What a player is asked, and advertisements in both places: the offer, while it runs, when it is over, and what it
// brought.
Task<> Tours::Ads(Tour tour) {
    MainMenu& menu = Tour::Menu();
    GameBootstrap& director = Tour::Director();
    int shot = 0;
    co_await RealSeconds(3.2f);
    UiToasts::Clear();
    PrivacyConsentPopup::Open();
    co_await tour.Snap(1.2f, ++shot);
    TourHands::ClickFooter(1); // agrees
    co_await RealSeconds(0.8f);
    SettingsPopup::Open();
    co_await RealSeconds(0.9f);
    if (UiTabs* tabs = SettingsPopup::Tabs()) tabs->Select(SettingsPopup::PrivacyTab);
    co_await tour.Snap(0.9f, ++shot);
    UiPopups::Confirm("privacy.delete_title", "privacy.delete_text", {}, "privacy.delete_confirm", {});
    co_await tour.Snap(1, ++shot);
    UiPopups::CloseAll();
    co_await RealSeconds(0.6f);

    ShopPage::Open(menu, ShopPage::CurrencyTab);
    co_await tour.Snap(1.6f, ++shot);
    if (UiButton* offer = TourHands::FindButton(&menu.Object(), "AdKristal")) offer->Click();
    co_await tour.Snap(1.1f, ++shot);
    co_await Tour::WaitFor("the end of the advertisement", &IsAdOver, LongestAd);
    co_await tour.Snap(0.5f, ++shot);
    ClaimAd();
    co_await tour.Snap(0.9f, ++shot);
    co_await RealSeconds(1.4f);
    menu.ClosePage();
    co_await RealSeconds(0.6f);

    menu.Hide();
    director.Matches().StartGameMode(*ModeCatalog::Find("sumo"));
    director.Hud().Hidden = false;
    director.Arrive(GameBootstrap::Flow::Match);
    co_await Tour::WaitFor(
        "the results", [&] { return !director.Round() || director.Round()->Phase() == RoundPhase::Results; },
        LongestMatch);
    co_await tour.Snap(1.6f, ++shot);
    if (UiButton* twice = TourHands::FindButton(&director.Object(), "DoubleButton"); twice && twice->IsVisible())
        twice->Click();
    co_await tour.Snap(1, ++shot);
    co_await Tour::WaitFor("the end of the advertisement", &IsAdOver, LongestAd);
    ClaimAd();
    co_await tour.Snap(1.1f, ++shot);
    co_await RealSeconds(1);
    co_await Tour::LeaveMatch();
    co_await tour.Snap(2.6f, ++shot);
    co_await RealSeconds(1.5f);
    co_await tour.End();
}
