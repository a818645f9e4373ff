// The shop's button to watch an advertisement for free Kristal.

#include "game/ads/AdService.h"
#include "game/menu/MenuUi.h"
#include "game/player/PlayerWallet.h"
#include "game/screens/rewards/HeldMoney.h"
#include "game/screens/rewards/ProgressionUi.h"
#include "game/screens/shop/ShopPage.h"
#include "game/ui/UiButton.h"
#include "game/ui/UiToasts.h"
#include "game/ui/text/Loc.h"

#include <algorithm>

namespace {
// The cap is checked before readiness, so a player who has used up the day's ads reads that they
// are done, not that an ad is loading.
std::string Offer() {
    const int used = AdService::UsedToday(AdPlacement::FreeKristal),
              cap = AdService::DailyCap(AdPlacement::FreeKristal);
    if (used >= cap) return Loc::Get("ads.free_done");
    if (!AdService::Ready()) return Loc::Get("ads.loading");
    return Loc::Format("ads.free_kristal", {AdService::FreeKristalAmount()}) + "  ·  "
           + Loc::Format("ads.free_kristal_left", {used, cap});
}
} // namespace

void ShopPage::BuildAdButton(RectTransform& page) {
    adButton = Ui::CreateButton("AdKristal", page, {{}, UiArt::Gold, UiIcon::Play, 26},
                                {.Anchor = Ui::Top, .Position = {0, -16}, .Size = {500, 56}});
    MenuUi::LiveText(*adButton->Label, Offer);
    adButton->Clicked = [this] { WatchForKristal(); };
}

void ShopPage::RefreshAdButton() {
    constexpr float Radius = 28;
    // Without a working ad service the button disappears altogether. While an ad is merely
    // loading, it stays visible but grey.
    const bool hasAds = AdService::Started() && !AdService::Disabled() && AdService::Status() != AdsStatus::Unavailable;
    adButton->SetVisible(hasAds);
    if (!hasAds) return;
    // `canWatch` excludes `isDone`, which leaves three looks: gold with a play icon, grey with a
    // play icon while loading, and grey with a check mark once the cap is reached.
    const bool isDone = AdService::CapReached(AdPlacement::FreeKristal), canWatch = !isDone && AdService::Ready();
    adButton->SetStyle(canWatch ? UiArt::Gold : UiArt::Grey, Radius);
    adButton->SetIcon(isDone ? UiIcon::Check : UiIcon::Play);
    adButton->SetInteractable(canWatch);
}

// The ad may end after the page is gone, so the callback holds the page by a Ref. The grant and
// the toast don't need the page and come before the check; only the flight of the icons depends on
// it.
void ShopPage::WatchForKristal() {
    AdService::Show(AdPlacement::FreeKristal, [page = Ref(*this)](AdOutcome outcome) {
        constexpr int FewestPieces = 3, MostPieces = 6;
        if (outcome != AdOutcome::Rewarded) return;
        // The balance has to be read before the grant, because the difference between the two is
        // the amount held back for the flight. If the wallet takes 3 of 5 Kristal, 3 are held,
        // while 5 icons fly. The number of icons stays between 3 and 6.
        const int before = PlayerWallet::Kristal(), amount = AdService::GrantFreeKristal();
        UiToasts::ShowKey("ads.rewarded_kristal", ToastKind::Reward, {amount});
        if (!page) return;
        const MainMenu& menu = page->Menu();
        // The wallet may be full and take less than the whole amount.
        HeldMoney::Hold(menu, Price::Kristal(PlayerWallet::Kristal() - before))
            ->Fly(menu, ProgressionUi::FlightPoint(menu, page->adButton->Root()),
                  std::clamp(amount, FewestPieces, MostPieces), SfxId::Gem);
    });
}
