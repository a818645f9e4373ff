/*
 * Keeps the season pass page in step with the player's progress and handles its taps and claims.
 * Refresh copies the state of SeasonPass to the widgets whenever SeasonPass reports a change,
 * while Update animates, hides distant cards and rebuilds the view once the season number differs.
 * A claim is granted first and celebrated afterwards. The busy flag spans that celebration: it
 * turns away further claims and delays the rebuild until the last callback clears it. After
 * ClaimAll, ShowNext calls itself through the callbacks of the popups until nothing is left to
 * present.
 */
#include "game/screens/progress/SeasonTrackView.h"

#include "engine/ui/ScrollView.h"
#include "game/hud/ScreenWipe.h"
#include "game/menu/LobbyStage.h"
#include "game/menu/MainMenu.h"
#include "game/player/GuestAccount.h"
#include "game/player/PlayerWallet.h"
#include "game/scene/sound/Haptics.h"
#include "game/screens/progress/NewCosmeticPopup.h"
#include "game/screens/progress/PremiumPopup.h"
#include "game/screens/progress/ProgressionPage.h"
#include "game/screens/reveals/HatchSequence.h"
#include "game/screens/rewards/ProgressionUi.h"
#include "game/ui/UiBadge.h"
#include "game/ui/UiButton.h"
#include "game/ui/UiPopup.h"
#include "game/ui/UiProgressBar.h"
#include "game/ui/UiToasts.h"
#include "game/ui/effects/UiFx.h"
#include "game/ui/text/LocalizedText.h"

#include <algorithm>
#include <cmath>

namespace {
constexpr float ColumnWidth = 150, TrackPad = 70, RailEnd = 8; // layout units
}

SeasonTrackView& SeasonTrackView::Build(RectTransform& root, ProgressionPage& page) {
    SeasonTrackView& view = root.Object().Add<SeasonTrackView>();
    view.page = page;
    view.BuildAll();
    // Subscribes after BuildAll, because Refresh writes to the widgets and compares the season
    // number that the view was built for.
    SeasonPass::Changed.Add(&view, [&view] { view.Refresh(); });
    PlayerWallet::Changed.Add(&view, [&view](Currency, int, int) { view.RefreshPremiumButton(); });
    view.Refresh();
    view.ScrollToCurrent();
    return view;
}

void SeasonTrackView::Refresh() {
    if (SeasonPass::Number() != number) return; // Update rebuilds the view for a new season
    const int tier = SeasonPass::Tier();
    LocalizedText::Of(*tierNumber).Refresh();
    int into = 0, needed = 0;
    // Only the fraction is used here. It drives both the bar and the rail below the cards.
    const float fraction = SeasonPass::Progress(into, needed);
    bar->SetValue(fraction);
    LocalizedText::Of(*bar->Label()).Refresh();
    for (TierCard& card : cards) RefreshCard(card);
    for (int index = 0; index < std::ssize(nodes); ++index) {
        Node& node = nodes[static_cast<std::size_t>(index)];
        // Indices start at 0 and tiers at 1, so at tier 3 the nodes 0, 1 and 2 are reached.
        const bool reached = index < tier;
        // Stores the new state and compares the old one, so a disc gets a new sprite only when its
        // state changes. A new node starts as not reached, so its disc must be built with that
        // look.
        if (std::exchange(node.Reached, reached) != reached)
            node.Disc->SetSprite(
                UiArt::Circle(node.Disc->Rect().Size().y - 2 * UiArt::Padding, ProgressionUi::NodeStyle(reached)));
    }
    RefreshRail(tier, fraction);
    const int count = SeasonPass::ClaimableCount();
    claimAll->SetVisible(count > 0);
    claimAllBadge->SetCount(count);
    RefreshPremiumButton();
    if (page) page->RefreshBadges();
}

void SeasonTrackView::RefreshCard(TierCard& card) {
    const bool isClaimed = SeasonPass::IsClaimed(card.Tier, card.Premium);
    const bool canClaim = SeasonPass::CanClaim(card.Tier, card.Premium);
    // Kicks the spring only when the card turns claimable. This has to come before the flag is
    // overwritten, or the change would go unnoticed.
    if (canClaim && !card.Claimable) card.Pop.Velocity += 5;
    card.Claimable = canClaim;
    card.Claimed->Object().SetActive(isClaimed);
    // A premium reward that was already claimed shows its claimed mark and no lock.
    card.Lock->Object().SetActive(card.Premium && !SeasonPass::Premium() && !isClaimed);
    card.ClaimPill->Object().SetActive(canClaim);
    card.Glow->Object().SetActive(canClaim);
}

void SeasonTrackView::RefreshRail(int tier, float fraction) {
    const int tiers = SeasonPass::TierCount();
    // At tier 3, halfway to the next, this gives 3.5 steps and a fill of 525 units plus its
    // height. At the last tier the fraction is dropped, as there is no further node to approach.
    const float steps = static_cast<float>(std::clamp(tier, 0, tiers)) + (tier < tiers ? fraction : 0);
    const float height = railFill->SizeDelta().y, longest = static_cast<float>(tiers + 1) * ColumnWidth - RailEnd;
    railFill->SetSizeDelta({std::min(longest, steps * ColumnWidth + height), height});
}

void SeasonTrackView::RefreshPremiumButton() {
    const bool isBought = SeasonPass::Premium();
    premiumButton->SetVisible(!isBought);
    premiumChip->Object().SetActive(isBought);
    // The price only changes the colour here. The button isn't disabled, because BuyPremium
    // answers a purchase that the player can't afford.
    const bool affordable = PlayerWallet::Kristal() >= SeasonPass::Def().PremiumKristal;
    premiumButton->SetStyle(affordable ? UiArt::Gold : UiArt::Orange, 36);
}

void SeasonTrackView::ScrollToCurrent() {
    // The inner maximum keeps the upper bound from falling below 0 when there are no tiers, which
    // std::clamp doesn't allow.
    const int tier = std::clamp(SeasonPass::Tier(), 0, std::max(0, SeasonPass::TierCount() - 1));
    const float view = scroll->Viewport()->Size().x, hidden = content->Size().x - view;
    const float middle = (static_cast<float>(tier) + 0.5f) * ColumnWidth + TrackPad;
    // Converts the column's middle to a scroll position from 0 to 1. With 4700 units of content, a
    // view of 1000 and tier 10, the middle is 1645 and the result (1645 - 500) / 3700, about 0.31.
    // Content that fits the view has nothing to scroll and would make the divisor zero or
    // negative.
    scroll->SetHorizontalPosition(hidden <= 0 ? 0 : Clamp01((middle - view / 2) / hidden));
    ShowCardsInSight();
}

// Disables the cards outside the visible part of the track, so that they aren't drawn.
void SeasonTrackView::ShowCardsInSight() {
    // The content moves left as the player scrolls, so its position is negated. At -600 with a
    // view of 1000, cards between 450 and 1750 stay active, which is one column more than visible
    // on each side.
    const float left = -content->Position().x - ColumnWidth,
                right = left + scroll->Viewport()->Size().x + 2 * ColumnWidth;
    for (const TierCard& card : cards) {
        const float x = card.Root->Position().x;
        card.Root->Object().SetActive(x > left && x < right);
    }
}

void SeasonTrackView::Tap(TierCard& card) {
    if (busy) return;
    // The order of the checks decides the answer: claim, ignore a claimed card, offer the premium
    // track, and otherwise report a locked tier.
    if (SeasonPass::CanClaim(card.Tier, card.Premium)) return Claim(card);
    if (SeasonPass::IsClaimed(card.Tier, card.Premium)) return;
    if (card.Premium && !SeasonPass::Premium()) return OpenPremiumPopup();
    UiToasts::ShowKey("season.locked_tier", ToastKind::Info, {card.Tier});
    card.Pop.Velocity += 3;
}

void SeasonTrackView::ClaimTier(int tier, bool premium) {
    // Goes through Tap, so the busy check and the messages for locked cards apply here too. An
    // unknown tier does nothing.
    for (TierCard& card : cards)
        if (card.Tier == tier && card.Premium == premium) return Tap(card);
}

void SeasonTrackView::Claim(TierCard& card) {
    const std::optional<RewardDef::Granted> granted = SeasonPass::Claim(card.Tier, card.Premium);
    if (!granted) return;
    busy = true;
    card.Pop.Velocity += 6;
    UiToasts::ShowKey("season.reward_claimed", ToastKind::Reward, {card.Tier});
    MainMenu& menu = page->Menu();
    // The page can close during the celebration, so the callback holds a Ref and checks it before
    // it clears the flag.
    ProgressionUi::Celebrate(&menu, *granted, ProgressionUi::FlightPoint(menu, *card.Root), [view = Ref(*this)] {
        if (view) view->busy = false;
    });
}

void SeasonTrackView::ClaimAll() {
    if (busy) return;
    RewardDef::Granted all;
    std::vector<const CosmeticDef*> items;
    std::vector<HatchResult> hatches;
    int claims = 0;
    {
        const GuestAccount::Batch batch; // saves the profile once for all claims
        for (int tier = 1; tier <= SeasonPass::TierCount(); ++tier)
            for (const bool premium : {false, true}) {
                // Tiers count from 1, and the free reward comes before the premium one.
                if (!SeasonPass::CanClaim(tier, premium)) continue;
                const std::optional<RewardDef::Granted> granted = SeasonPass::Claim(tier, premium);
                if (!granted) continue;
                ++claims;
                all.Damla += granted->Damla;
                all.Kristal += granted->Kristal;
                all.Xp += granted->Xp;
                all.Points += granted->Points;
                // Items and creatures stay out of the total, which only sums amounts. ShowNext
                // presents them one by one later.
                if (granted->Cosmetic) items.push_back(granted->Cosmetic);
                if (granted->Hatch) hatches.push_back(*granted->Hatch);
            }
    }
    // Returns before busy is set, since no callback would follow to clear it.
    if (claims == 0) return;
    busy = true;
    medallionPop.Velocity += 6;
    UiToasts::ShowKey("season.claimed_all", ToastKind::Reward, {claims});
    MainMenu& menu = page->Menu();
    ProgressionUi::Celebrate(&menu, all, ProgressionUi::FlightPoint(menu, *medallion),
                             [view = Ref(*this), items, hatches] {
                                 if (view) view->ShowNext(items, hatches);
                             });
}

// Presents new items one after the other, then new creatures.
void SeasonTrackView::ShowNext(std::vector<const CosmeticDef*> items, std::vector<HatchResult> hatches) {
    if (ScreenWipe::Running()) return; // a match is starting, and this page is about to close
    if (!items.empty()) {
        // Refers to the definition and not to the list's element, so it outlives the erase below.
        const CosmeticDef& next = *items.front();
        items.erase(items.begin());
        NewCosmeticPopup::Open(next).Closed = [view = Ref(*this), items = std::move(items), hatches] {
            if (view) view->ShowNext(items, hatches);
        };
    } else if (!hatches.empty()) {
        // This is a copy, because erasing the element would leave a reference dangling.
        const HatchResult next = hatches.front();
        hatches.erase(hatches.begin());
        // Passes no function for opening another egg, so the result card offers no such button.
        // The items are used up by now, hence the empty list in the callback.
        HatchSequence::Play(next, {}, [view = Ref(*this), hatches = std::move(hatches)](const HatchResult&) {
            if (view) view->ShowNext({}, hatches);
        });
    } else {
        busy = false;
    }
}

void SeasonTrackView::OpenPremiumPopup() {
    if (SeasonPass::Premium()) return;
    PremiumPopup::Open([view = Ref(*this), season = SeasonPass::Number()] {
        // A new season has another price and other rewards, so the player's answer no longer counts.
        if (view && SeasonPass::Number() == season) view->BuyPremium();
    });
}

void SeasonTrackView::BuyPremium() {
    if (PlayerWallet::Kristal() < SeasonPass::Def().PremiumKristal) return page->NotEnoughKristal();
    // Buying can raise the tier. The toast reports the difference, such as 5 when the tier goes
    // from 4 to 9.
    const int before = SeasonPass::Tier();
    if (!SeasonPass::BuyPremium()) return;
    UiToasts::ShowKey("season.premium_bought", ToastKind::Reward, {SeasonPass::Tier() - before});
    medallionPop.Velocity += 8;
    if (LobbyStage* lobby = page->Menu().Lobby()) {
        lobby->Confetti();
        lobby->Celebrate(1.5f);
    }
    Haptics::Impact(true);
}

void SeasonTrackView::Update() {
    // Waits for a running celebration to end. Until then Refresh returns early, because the
    // widgets still belong to the old season.
    if (SeasonPass::Number() != number && !busy) {
        BuildAll();
        Refresh();
        ScrollToCurrent();
    }
    const float dt = UiFx::FrameTime(0.1f);
    clock += dt;
    medallion->SetScale(medallionPop.Step(1, 320, 11, dt));
    ShowCardsInSight();
    for (std::size_t index = 0; index < cards.size(); ++index) {
        TierCard& card = cards[index];
        // The integer division gives both cards of a tier the same delay. Cards 6 and 7 start 0.06
        // seconds after the first pair.
        const float grown = UiAnim::EaseOutBack((clock - 0.02f * static_cast<float>(index / 2)) / 0.3f, 1.8f);
        card.Root->SetScale(grown * card.Pop.Step(1, 360, 12, dt));
        // The glow's opacity swings between 0.1 and 1. The index shifts the phase, so neighbouring
        // cards don't pulse together.
        if (card.Claimable)
            card.Glow->SetTint(
                Color::White.WithAlpha(Clamp01(0.55f + 0.45f * std::sin(5 * clock + static_cast<float>(index)))));
    }
}
