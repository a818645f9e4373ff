// The shop's first tab: the free daily gift, a discounted egg, and a copy of a creature to merge with the player's own.

#include "game/menu/MainMenu.h"
#include "game/menu/MenuUi.h"
#include "game/menu/ShopArt.h"
#include "game/menu/UiTickers.h"
#include "game/player/PlayerLook.h"
#include "game/player/cosmetics/SkinCatalog.h"
#include "game/player/norbles/NorbleCollection.h"
#include "game/player/progress/DailyRewards.h"
#include "game/scene/sound/Haptics.h"
#include "game/screens/UiBob.h"
#include "game/screens/reveals/HatchSequence.h"
#include "game/screens/rewards/HeldMoney.h"
#include "game/screens/rewards/ProgressionUi.h"
#include "game/screens/shop/Purchase.h"
#include "game/screens/shop/ShopPage.h"
#include "game/ui/UiButton.h"
#include "game/ui/UiProgressBar.h"
#include "game/ui/UiToasts.h"
#include "game/ui/art/BootArt.h"
#include "game/ui/art/BootMascot.h"
#include "game/ui/text/LocalizedText.h"

#include <fmt/format.h>

namespace {
// Must stay equal to LargeCard in ShopPage.cpp, for which the plates are prepared ahead of time.
constexpr Vec2 CardSize{420, 556};

} // namespace

RectTransform& ShopPage::BuildFeatured(RectTransform& frame, Vec2 size) {
    RectTransform& page = Page(frame, "Featured", size);
    countdowns.emplace_back(AddCountdown(page));
    // The centres -460, 0 and 460 leave gaps of 40 between cards of width 420. The positions are
    // fixed, so without an egg on offer the middle stays empty and the other two don't move.
    const auto place = [](float x) { return Ui::At(Ui::Bottom, {x, 10}, CardSize); };
    BuildChest(page, place(-460));
    if (const EggDef* egg = NorbleCollection::DealEgg()) BuildEggCard(page, *egg, place(0), true);
    BuildCopy(page, place(460));
    return page;
}

// Works without a chest definition too: the card then shows the general gift picture and has no
// odds button. The open button is still created, but OpenChest returns at once in that case.
void ShopPage::BuildChest(RectTransform& page, const UiPlace& place) {
    const EggDef* chest = NorbleClasses::DailyChest();
    const float width = CardSize.x;
    RectTransform& card = MenuUi::Panel("Chest", page, MenuUi::CardOf(UiArt::Red), place);
    Ui::CreateImage("Glow", card, BootArt::SoftDisc(), Color::White.WithAlpha(0.5f),
                    Ui::AtTopEdge({0, -200}, {380, 300}))
        .Object()
        .Add<UiPulse>();
    Image& art = Ui::CreateImage("Art", card, chest ? ShopArt::Get(chest->Art) : ShopArt::Named("Gift"), Color::White,
                                 Ui::AtTopEdge({0, -194}, Vec2(262)));
    art.SetKeepsAspect(true);
    UiBob::Attach(art.Rect());
    // Kept because OpenChest uses the picture as the starting point of the flying bonus.
    chestArt = art.Rect();
    MenuUi::Chip("Badge", card, {UiIcon::Gift, "shop.daily_free", UiArt::Dark, 22}, Ui::AtTopEdge({0, -36}, {230, 42}));
    Ui::CreateLocLabel("Name", card, "egg.chest", {UiTheme::CandyLook(UiArt::Red.Border), 44, Ui::OnCapitals, 0.6f},
                       Ui::AtBottomEdge({0, 214}, {width - 40, 56}));
    Ui::CreateLocLabel("Desc", card, "shop.chest_desc", {UiTheme::BodyOnDark(), 21, Ui::Centered, 0.7f},
                       Ui::AtBottomEdge({0, 176}, {width - 50, 30}));
    if (chest) {
        UiButton& odds = Ui::CreateButton("Odds", card, {"shop.odds", UiArt::White, UiIcon::Info},
                                          Ui::AtBottomEdge({0, 132}, Ui::ButtonArea(UiButtonSize::Small, 210)));
        odds.Clicked = [chest] { ShowOdds(*chest); };
    }
    UiButton& open = Ui::CreateButton("Open", card, {"shop.open_free", UiArt::Green, UiIcon::Gift, 27},
                                      Ui::AtBottomEdge({0, 60}, {width - 70, 59}));
    open.SparkleOnClick = true;
    open.Clicked = [this] { OpenChest(); };
    chestButton = open;
    // Has the same place as the open button. Refresh shows this chip while the next chest isn't
    // ready, and LiveText supplies its countdown.
    const MenuUi::ChipParts wait =
        MenuUi::Chip("Wait", card, {UiIcon::Clock, {}, UiArt::Dark, 24}, Ui::AtBottomEdge({0, 60}, {width - 70, 59}));
    MenuUi::LiveText(wait.Text, [] {
        return Loc::Format("shop.chest_next", {LiveEvents::FormatCountdown(DailyRewards::UntilNext())});
    });
    chestWait = wait.Root;
}

// Opens the free chest in a fixed order: hatch, hold back any bonus money, play the reveal, then
// let the money fly. Everything after the hatch only presents a result that already exists.
void ShopPage::OpenChest() {
    const EggDef* chest = NorbleClasses::DailyChest();
    // Tested before hatching, so that no chest is used up while another reveal is still on screen.
    if (!chest || NorbleReveal::Current()) return;
    const std::optional<HatchResult> hatched = NorbleCollection::Hatch(chest);
    if (!hatched) return;
    // Shared, since the callback needs its own hold on the money until the reveal ends. It stays
    // null if the result contains no Damla, which is why the callback tests it.
    std::shared_ptr<HeldMoney> bonus;
    if (hatched->Damla > 0) bonus = HeldMoney::Hold(Menu(), Price::Damla(hatched->Damla));
    HatchSequence::Play(*hatched, {}, [page = Ref(*this), bonus](const HatchResult&) {
        // The page can be closed while the reveal plays. The money then doesn't fly, and the
        // callback's share of it is released along with the callback.
        if (!page || page->IsClosing()) return;
        if (bonus) bonus->Fly(page->Menu(), ProgressionUi::FlightPoint(page->Menu(), *page->chestArt), 8);
        page->Refresh();
    });
}

void ShopPage::BuildCopy(RectTransform& page, const UiPlace& place) {
    const NorbleClassDef& def = NorbleCollection::CopyOfTheDay();
    // Remembered for as long as the page lives. RefreshCopy and BuyCopy use this class and don't
    // ask for the copy of the day again, so after midnight the player still buys the creature on
    // the card.
    copyClass = &def;
    const bool variant = NorbleCollection::WearsVariant(def.Id);
    const UiArt::PillStyle& style = SkinCatalog::RarityStyle(def.Rarity);
    const float width = CardSize.x;
    RectTransform& card = MenuUi::Panel("Copy", page, MenuUi::CardOf(style), place);
    Ui::CreateImage("Glow", card, BootArt::SoftDisc(), Color::White.WithAlpha(0.45f),
                    Ui::AtTopEdge({0, -220}, {360, 270}))
        .Object()
        .Add<UiPulse>()
        .Amount = 0.05f;
    const std::string color = PlayerLook::ColorId();
    // The height is relative to the card's centre: 556 / 2 - 322 = -44, which is 322 below the top
    // edge.
    copyMascot = BootMascot::Create("Mascot", card, NorbleClasses::Portrait(def.Id, color, variant),
                                    NorbleClasses::Accent(def.Id, color, variant), 280, {0, CardSize.y / 2 - 322});
    copyMascot->IdleHops = true;
    copyMascot->IdleHopStrength = 420;
    copyMascot->StarEyes = NorbleClasses::HasStarEyes(NorbleCollection::LevelOf(def.Id));
    copyBadge = MenuUi::Chip("Badge", card, {UiIcon::Merge, "shop.copy_badge", UiArt::Dark, 22},
                             Ui::AtTopEdge({0, -36}, {250, 42}))
                    .Root;
    const int stars = NorbleClasses::MaxLevel();
    for (int star = 0; star < stars; ++star) {
        // Centres the row for any number of stars, 30 apart. Five stars are at -60, -30, 0, 30 and
        // 60; four are at -45, -15, 15 and 45.
        const float x = 30 * (static_cast<float>(star) - static_cast<float>(stars - 1) / 2);
        copyStars.emplace_back(Ui::CreateImage(fmt::format("Star{}", star), card, UiArt::Star(), Color::White,
                                               Ui::AtTopEdge({x, -86}, Vec2(30))));
    }
    Ui::CreateLocLabel("Name", card, def.NameKey(),
                       {UiTheme::CandyLook(style.Border), 44, MenuUi::NameAlignment(), 0.6f},
                       Ui::AtBottomEdge({0, 200}, {width - 40, 56}));
    copyBar = UiProgressBar::Create("Copies", card, UiArt::Gold, true, Ui::AtBottomEdge({0, 150}, {width - 90, 36}));
    Ui::CreateLocLabel("Caption", card, "shop.copy_desc", {UiTheme::BodyOnDark(), 19, Ui::Centered, 0.65f},
                       Ui::AtBottomEdge({0, 112}, {width - 50, 26}));
    const Price price = NorbleClasses::Config().CopyPriceOf(def.Rarity);
    copyButton = MenuUi::PriceButton("Buy", card, price, UiArt::Green, Ui::AtBottomEdge({0, 60}, {width - 70, 59}));
    copyButton->Clicked = [this] { BuyCopy(); };
}

// Shows the merge progress, level and price of the class that BuildCopy stored, so that must have
// run first. The label is bound again each time, because its numbers are fixed when it is bound.
void ShopPage::RefreshCopy() {
    constexpr Color DimStar{0.2f, 0.12f, 0.4f, 0.5f};
    int have = 0, need = 0, level = 0;
    NorbleCollection::MergeProgress(copyClass->Id, have, need, level);
    const bool maxed = level >= NorbleClasses::MaxLevel();
    // At the highest level the bar is simply full, and need isn't used as a divisor. Otherwise 2
    // copies of 4 give 0.5, and 5 of 4 are cut to 1, although the label still says 5. The level in
    // the label is the one that the merge leads to.
    copyBar->SetValue(maxed ? 1 : Clamp01(static_cast<float>(have) / static_cast<float>(need)));
    if (maxed)
        LocalizedText::Bind(*copyBar->Label(), "norbles.max");
    else
        LocalizedText::Bind(*copyBar->Label(), "shop.copy_progress", {have, need, level + 1});
    int star = 0;
    // Counts along with the images: at level 2, stars 0 and 1 are white and the rest are dim.
    for (const Ref<Image>& image : copyStars)
        image->SetTint(star++ < NorbleCollection::LevelOf(copyClass->Id) ? Color::White : DimStar);
    // Only the badge disappears when the day is over. The copy itself can still be bought at the
    // price set below.
    copyBadge->Object().SetActive(day == DailyRewards::Today());
    ShowPrice(*copyButton, NorbleClasses::Config().CopyPriceOf(copyClass->Rarity));
}

// Asks for confirmation and then buys one copy. Unlike BuyCosmetic, it checks nothing beforehand,
// so the result of NorbleCollection::BuyCopy alone decides whether the purchase is celebrated.
void ShopPage::BuyCopy() {
    const NorbleClassDef& def = *copyClass;
    // The captured reference leads to the class definition and not to a local variable, so both
    // callbacks still work after this method has returned.
    const auto price = [&def] { return NorbleClasses::Config().CopyPriceOf(def.Rarity); };
    const auto pay = [page = Ref(*this), &def, price] {
        if (!page || page->IsClosing() || !NorbleCollection::BuyCopy(def.Id, price())) return;
        page->copyMascot->Happy(2);
        page->copyMascot->Hop(700);
        Haptics::Impact(false);
        // Asked after the purchase, so the new copy counts: if it was the last one missing, the
        // toast says that a merge is ready.
        UiToasts::ShowKey(NorbleCollection::CanMerge(def.Id) ? "shop.copy_merge_ready" : "shop.copy_bought",
                          ToastKind::Reward, {LocKey{def.NameKey()}});
    };
    Purchase::Ask(Menu(), {"shop.confirm_copy", LocKey{def.NameKey()}, "shop.buy", price, pay});
}
