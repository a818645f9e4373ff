/*
 * Walks through the consent, privacy and advertisement screens and takes a picture at each stage.
 * The advertisement part runs twice, from the shop and from the results of a match: click the
 * offer, wait with IsAdOver, then collect with ClaimAd. The steps depend on each other's screens,
 * so popups and pages are closed before the next part begins.
 */
#include "game/ads/MockAdOverlay.h"
#include "game/devtools/tours/Tours.h"
#include "game/director/GameBootstrap.h"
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

// No open advertisement counts as over. If an offer button wasn't found or clicked, the wait ends
// at once and the tour goes on.
bool IsAdOver() { return !MockAdOverlay::IsOpen() || MockAdOverlay::Current()->RewardReady(); }

void ClaimAd() {
    if (MockAdOverlay* ad = MockAdOverlay::Current()) ad->Claim();
}
} // namespace

// The consent popup, the privacy settings, and advertisements in both places where they are offered: the offer, the
// running advertisement, its end and its reward.
Task<> Tours::Ads(Tour tour) {
    MainMenu& menu = Tour::Menu();
    GameBootstrap& director = Tour::Director();
    co_await RealSeconds(3.2f);
    UiToasts::Clear();
    PrivacyConsentPopup::Open();
    co_await tour.Snap(1.2f);
    // Consent is answered before the settings are opened, so the popup doesn't cover them.
    TourHands::ClickFooter(1); // the button that agrees
    co_await RealSeconds(0.8f);
    SettingsPopup::Open();
    co_await RealSeconds(0.9f);
    if (UiTabs* tabs = SettingsPopup::Tabs()) tabs->Select(SettingsPopup::PrivacyTab);
    co_await tour.Snap(0.9f);
    // Shown for the picture only. The tour never presses its confirm button and closes it with the
    // other popups.
    UiPopups::Confirm("privacy.delete_title", "privacy.delete_text", {}, "privacy.delete_confirm", {});
    co_await tour.Snap(1);
    co_await Tour::ClosePopups(0.6f);

    ShopPage::Open(menu, ShopPage::CurrencyTab);
    co_await tour.Snap(1.6f);
    if (UiButton* offer = TourHands::FindButton(&menu.Object(), "AdKristal")) offer->Click();
    co_await tour.Snap(1.1f);
    co_await Tour::WaitFor("the end of the advertisement", &IsAdOver, LongestAd);
    // Pictures the finished advertisement before ClaimAd collects the reward.
    co_await tour.Snap(0.5f);
    ClaimAd();
    co_await tour.Snap(0.9f);
    co_await RealSeconds(1.4f);
    co_await Tour::ClosePage();

    Tour::StartMatch(*ModeCatalog::Find("sumo"));
    // The button that doubles the reward is looked for on the results, so the match has to get
    // there first.
    co_await Tour::ReachResults(LongestMatch);
    co_await tour.Snap(1.6f);
    // The button can exist and be hidden, so being found isn't enough for a click.
    if (UiButton* twice = TourHands::FindButton(&director.Object(), "DoubleButton"); twice && twice->IsVisible())
        twice->Click();
    co_await tour.Snap(1);
    co_await Tour::WaitFor("the end of the advertisement", &IsAdOver, LongestAd);
    ClaimAd();
    co_await tour.Snap(1.1f);
    co_await RealSeconds(1);
    co_await Tour::LeaveMatch();
    co_await tour.Snap(2.6f);
    co_await RealSeconds(1.5f);
    co_await tour.End();
}
