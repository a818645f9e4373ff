// The shop's eggs: their cards and odds, and how they are bought and opened.

#include "game/menu/MainMenu.h"
#include "game/menu/MenuUi.h"
#include "game/menu/NorbleAvatar.h"
#include "game/menu/ShopArt.h"
#include "game/menu/UiTickers.h"
#include "game/player/PlayerLook.h"
#include "game/player/cosmetics/SkinCatalog.h"
#include "game/player/norbles/NorbleCollection.h"
#include "game/player/progress/DailyRewards.h"
#include "game/screens/UiBob.h"
#include "game/screens/collection/NorblesPage.h"
#include "game/screens/reveals/HatchSequence.h"
#include "game/screens/shop/Purchase.h"
#include "game/screens/shop/ShopPage.h"
#include "game/ui/UiButton.h"
#include "game/ui/UiPopup.h"
#include "game/ui/art/BootArt.h"
#include "game/ui/art/BootMascot.h"
#include "game/ui/effects/UiFx.h"
#include "game/ui/text/LocalizedText.h"

#include <fmt/format.h>

namespace {
UiPlace InRow(Vec2 position, Vec2 size) {
    return {.Anchor = Ui::Left, .Pivot = Ui::Left, .Position = position, .Size = size};
}

// Classes the player doesn't own yet appear as silhouettes. The chance is worked out once here,
// and the callback turns it into text again when the label is refreshed.
void AddClass(RectTransform& row, const EggDef& egg, const NorbleClassDef& def, float x) {
    constexpr float Diameter = 56;
    NorbleAvatar& avatar = NorbleAvatar::Create("Norble_" + def.Id, row, {def.Id, PlayerLook::ColorId()},
                                                {.Anchor = Ui::Left, .Position = {x, 0}, .Size = Vec2(Diameter)});
    avatar.Mascot().SetSilhouette(!NorbleCollection::Owns(def.Id));
    Label& chance = Ui::CreateLabel("Chance", row, {}, {UiTheme::HeadingOnLight(), 22, Ui::LeftOfCenter, 0.6f},
                                    InRow({x + 36, 1}, {96, 34}));
    LocalizedText::Bind(chance,
                        [share = NorbleClasses::HatchChance(egg, def)] { return NorblesPage::FormatPercent(share); });
}

// `index` is both the value of the rarity and the position of its row. Rows are 70 high and 76
// apart, so they start from -50, -126, -202 and -278 with 6 units between them.
void AddRarity(RectTransform& body, const EggDef& egg, int index) {
    constexpr Vec2 Size{672, 70};
    constexpr float DotSize = 28;
    const Rarity rarity = static_cast<Rarity>(index);
    RectTransform& row = Ui::CreateRect(fmt::format("Row{}", index), body,
                                        Ui::At(Ui::Top, {0, -50 - 76 * static_cast<float>(index)}, Size));
    Ui::CreateInset("Well", row, false, 26, {.Size = Size});
    Ui::CreateDisc("Dot", row, SkinCatalog::RarityStyle(rarity),
                   {.Anchor = Ui::Left, .Position = {34, 0}, .Size = Vec2(DotSize)});
    Ui::CreateLocLabel("Label", row, SkinCatalog::RarityKey(rarity),
                       {UiTheme::BodyOnLight(), 24, Ui::LeftOfCenter, 0.6f}, InRow({60, 1}, {126, 40}));
    // Classes stand 162 apart, at 232 and 394. The second one's chance ends at 394 + 36 + 96 =
    // 526, just before the rarity's total at 538, so a row has room for two classes.
    float x = 232;
    for (const NorbleClassDef& def : NorbleClasses::All()) {
        if (def.Rarity != rarity) continue;
        AddClass(row, egg, def, x);
        x += 162;
    }
    Label& value =
        Ui::CreateLabel("Value", row, {}, {UiTheme::HeadingOnLight(), 30, {TextAlign::Right, TextAnchor::Geometry}},
                        {.Anchor = Ui::Right, .Pivot = Ui::Right, .Position = {-24, 1}, .Size = {110, 40}});
    // OddsOf is in percent while FormatPercent is given a share, hence the division: 25 becomes
    // 0.25. The cast to float keeps the fraction.
    LocalizedText::Bind(
        value, [share = static_cast<float>(egg.OddsOf(rarity)) / 100] { return NorblesPage::FormatPercent(share); });
}
} // namespace

RectTransform& ShopPage::BuildEggs(RectTransform& frame, Vec2 size) {
    constexpr Vec2 CardSize{420, 556};
    RectTransform& page = Page(frame, "Eggs", size);
    Ui::CreateLocLabel("Note", page, "shop.eggs_note", {UiTheme::BodyOnDark(), 24, Ui::Centered, 0.7f},
                       Ui::AtTopEdge({0, -22}, {1200, 40}));
    // The cards and their callbacks keep pointers and references to these entries, so the list
    // must outlive the page and must not be reallocated.
    const std::vector<EggDef>& eggs = NorbleClasses::Eggs();
    for (std::size_t index = 0; index < eggs.size(); ++index)
        BuildEggCard(page, eggs[index], Ui::At(Ui::Bottom, {CardX(index, eggs.size(), CardSize.x, 40), 10}, CardSize),
                     false);
    return page;
}

// Builds one egg's card and registers it in `eggCards`. The deal chip is created for every egg,
// and RefreshEggs then decides which one is visible, so it has to run after the cards are built.
void ShopPage::BuildEggCard(RectTransform& page, const EggDef& egg, const UiPlace& place, bool featured) {
    const UiArt::PillStyle& style = SkinCatalog::RarityStyle(egg.Rarity);
    const float width = place.Size.x;
    RectTransform& card = MenuUi::Panel("Egg_" + egg.Id, page, MenuUi::CardOf(style), place);
    Ui::CreateImage("Glow", card, BootArt::SoftDisc(), egg.Glow.WithAlpha(0.55f), Ui::AtTopEdge({0, -200}, {380, 300}))
        .Object()
        .Add<UiPulse>();
    Image& art = Ui::CreateImage("Art", card, ShopArt::Get(egg.Art), Color::White, Ui::AtTopEdge({0, -198}, Vec2(282)));
    art.SetKeepsAspect(true);
    UiBob::Attach(art.Rect(), 8, 1.3f * static_cast<float>(egg.Order));
    Ui::CreateLocLabel("Name", card, egg.NameKey, {UiTheme::CandyLook(style.Border), 44, Ui::OnCapitals, 0.6f},
                       Ui::AtBottomEdge({0, 192}, {width - 40, 56}));
    UiButton& odds = Ui::CreateButton("Odds", card, {"shop.odds", UiArt::White, UiIcon::Info},
                                      Ui::AtBottomEdge({0, 134}, Ui::ButtonArea(UiButtonSize::Small, 230)));
    odds.Clicked = [&egg] { ShowOdds(egg); };
    // This price is just the starting value. RefreshEggs sets it again, since the deal can move to
    // another egg.
    UiButton& buy = MenuUi::PriceButton("Buy", card, NorbleCollection::DealPrice(egg), UiArt::Green,
                                        Ui::AtBottomEdge({0, 60}, {width - 70, 59}));
    buy.Clicked = [this, &egg] { BuyEgg(egg); };

    // Badge and Deal are filled in below, and the card is added to the list at the end because
    // push_back stores a copy. Badge stays empty unless the card is featured.
    EggCard made{.Egg = &egg, .Buy = buy, .Art = art.Rect()};
    if (featured)
        made.Badge = MenuUi::Chip("Badge", card, {UiIcon::Star, "shop.egg_of_day", UiArt::Dark, 22},
                                  Ui::AtTopEdge({-52, -36}, {218, 42}))
                         .Root;
    const MenuUi::ChipParts deal = MenuUi::Chip("Deal", card, {UiIcon::Bolt, {}, UiArt::Red, 24},
                                                {.Anchor = Ui::TopRight, .Position = {-70, -34}, .Size = {150, 46}});
    deal.Text.SetText(Purchase::Discount(NorbleClasses::Config().DealDiscount));
    deal.Root.SetRotation(-8);
    deal.Root.Object().Add<UiOverhang>();
    // Only the chip's background pulses, so the text keeps its size. The result of Find is used
    // directly, so the chip must have a child named "Art".
    deal.Root.Object().Find("Art")->Add<UiPulse>().Amount = 0.05f;
    made.Deal = deal.Root;
    eggCards.push_back(made);
}

void ShopPage::RefreshEggs() {
    // Cards are matched with the deal by address, so DealEgg has to point to the same entries as
    // the cards. If it returns null, no card matches and all deal chips and badges are hidden.
    const EggDef* deal = NorbleCollection::DealEgg();
    for (const EggCard& card : eggCards) {
        ShowPrice(*card.Buy, NorbleCollection::DealPrice(*card.Egg));
        card.Deal->Object().SetActive(card.Egg == deal);
        if (card.Badge) card.Badge->Object().SetActive(card.Egg == deal);
    }
}

// Asks first and hatches once the player agrees. The price is passed as a function because a deal
// may start or end while the question is open; Ask then shows the new price instead of going
// ahead.
void ShopPage::BuyEgg(const EggDef& egg) {
    const auto pay = [page = Ref(*this), &egg] {
        // If the page has closed in the meantime, no egg is hatched. This code doesn't touch the
        // wallet, unlike BuyPack, and leaves the whole transaction to NorbleCollection::Hatch.
        if (page && !page->IsClosing()) page->Hatch(egg);
    };
    Purchase::Ask(Menu(), {"shop.confirm_egg", LocKey{egg.NameKey}, "shop.hatch",
                           [&egg] { return NorbleCollection::DealPrice(egg); }, pay});
}

// Returns the sequence that shows the result, or null if a reveal is already on screen or the
// collection hatched nothing. Callers must be ready for null.
HatchSequence* ShopPage::Hatch(const EggDef& egg) {
    // This check has to come before the hatching. Otherwise an egg could be opened without its
    // result being shown.
    if (NorbleReveal::Current()) return nullptr;
    const std::optional<HatchResult> hatched = NorbleCollection::Hatch(&egg);
    if (!hatched) return nullptr;
    // The first callback hatches the same egg again when the sequence calls it, without another
    // question from Purchase::Ask. The second refreshes the page if it still exists, as hatching
    // can change what its cards should show.
    return &HatchSequence::Play(
        *hatched, [&egg] { return NorbleCollection::Hatch(&egg); },
        [page = Ref(*this)](const HatchResult&) {
            if (page) page->Refresh();
        });
}

void ShopPage::ShowOdds(const EggDef& egg) {
    UiPopup& popup = UiPopup::Open("Odds", "shop.odds_title", UiArt::Paper, {760, 600}, 90);
    RectTransform& body = popup.Body();
    Ui::CreateLocLabel("Egg", body, egg.NameKey, {UiTheme::HeadingOnLight(), 34, Ui::Centered, 0.6f},
                       Ui::At(Ui::Top, {0, 0}, {692, 44}));
    // The numbers 0 to 3 are cast to Rarity, so its values must start at zero without gaps.
    // Another rarity would need a higher limit here and room for a fifth row above the note.
    for (int rarity = 0; rarity < 4; ++rarity) AddRarity(body, egg, rarity);
    Ui::CreateLocLabel("Legal", body, "shop.odds_note", {UiTheme::CaptionOnLight(), 20, Ui::Centered, 0.7f, true},
                       Ui::At(Ui::Bottom, {0, 0}, {692, 50}));
    popup.AddFooterButtons({{"common.ok", UiArt::Green, {}, true, UiIcon::Check}});
}
