// The shop's discounted cosmetics, four each day.

#include "game/menu/MainMenu.h"
#include "game/menu/MenuUi.h"
#include "game/menu/UiTickers.h"
#include "game/player/PlayerWallet.h"
#include "game/player/cosmetics/PlayerCosmetics.h"
#include "game/player/cosmetics/SkinCatalog.h"
#include "game/player/progress/DailyRewards.h"
#include "game/scene/sound/Haptics.h"
#include "game/screens/CosmeticArt.h"
#include "game/screens/UiBob.h"
#include "game/screens/rewards/ProfileChip.h"
#include "game/screens/rewards/ProgressionUi.h"
#include "game/screens/rewards/RewardFlight.h"
#include "game/screens/shop/Purchase.h"
#include "game/screens/shop/ShopPage.h"
#include "game/screens/wardrobe/WardrobePage.h"
#include "game/ui/UiButton.h"
#include "game/ui/UiToasts.h"
#include "game/ui/art/BootArt.h"
#include "game/ui/art/BootMascot.h"
#include "game/ui/text/LocalizedText.h"

#include <fmt/format.h>

namespace {
// Four of these with gaps of 26 are 1398 wide, which fits the page's design width of 1480. A wider
// card or a fifth one would need a new layout.
constexpr Vec2 CardSize{330, 530};

// The item's full price, crossed out.
RectTransform& AddOldPrice(RectTransform& card, const CosmeticDef& item) {
    // Sits right beside the slot chip: that one is centred on -64 and this label on 76, both 140
    // wide, so they meet at 6. RefreshShowcase moves the chip when this label is hidden.
    Label& old = Ui::CreateLabel("OldPrice", card, {}, {UiTheme::BodyOnDark(), 22, Ui::Centered},
                                 Ui::AtBottomEdge({76, 162}, {140, 32}));
    LocalizedText::Bind(
        old, [amount = item.Price.Amount] { return fmt::format("<s>{}</s>", PlayerWallet::Format(amount)); });
    // Without markup the <s> tags would show up as text and not as a line through the price.
    old.Restyle([](TextStyle& text) { text.Markup = true; });
    old.SetTint(Color::White.WithAlpha(0.75f));
    return old.Rect();
}
} // namespace

RectTransform& ShopPage::BuildShowcase(RectTransform& frame, Vec2 size) {
    RectTransform& page = Page(frame, "Showcase", size);
    countdowns.emplace_back(AddCountdown(page));
    const MenuUi::ChipParts deal =
        MenuUi::Chip("Deal", page, {UiIcon::Bolt, {}, UiArt::Red, 24},
                     {.Anchor = Ui::TopLeft, .Pivot = Ui::Left, .Position = {20, -16}, .Size = {360, 44}});
    LocalizedText::Bind(deal.Text, "shop.showcase_deal", {PlayerCosmetics::ShowcaseDiscount});
    // Depends on the chip naming its background child "Art"; only that child pulses, not the whole
    // chip.
    deal.Root.Object().Find("Art")->Add<UiPulse>().Amount = 0.03f;
    showcaseDeal = deal.Root;

    const std::vector<const CosmeticDef*> items = PlayerCosmetics::Showcase();
    // CardX gets the actual number of items, so a shorter list is still centred. The items are
    // dereferenced without a test, so the showcase must not contain null.
    for (std::size_t index = 0; index < items.size(); ++index)
        BuildShowcaseCard(page, *items[index],
                          Ui::At(Ui::Bottom, {CardX(index, items.size(), CardSize.x, 26), 6}, CardSize));
    return page;
}

// Creates every control a card can need, whatever the item's state, and leaves it to
// RefreshShowcase to choose among them. The item is kept by address in the card record and in the
// click handlers, so it has to outlive the page.
void ShopPage::BuildShowcaseCard(RectTransform& page, const CosmeticDef& item, const UiPlace& place) {
    const UiArt::PillStyle& style = SkinCatalog::RarityStyle(item.Rarity);
    const float width = CardSize.x;
    RectTransform& card = MenuUi::Panel("Item_" + item.Id, page, MenuUi::CardOf(style), place);
    Ui::CreateImage("Glow", card, BootArt::SoftDisc(), CosmeticArt::Glow(item.Rarity),
                    Ui::AtTopEdge({0, -190}, {330, 270}))
        .Object()
        .Add<UiPulse>()
        .Amount = 0.05f;
    RectTransform& slot = Ui::CreateRect("ArtSlot", card, Ui::AtTopEdge({0, -186}, Vec2(230)));
    const CosmeticArt::ThumbParts thumb = CosmeticArt::Thumb(slot, &item, 220);
    // Mascots move by their own idle hops, so only thumbnails without one get the bobbing motion.
    // The last argument depends on the item's Order, for example 3.3 for Order 3, so that cards
    // don't all get the same value.
    if (thumb.Mascot)
        thumb.Mascot->IdleHops = true;
    else
        UiBob::Attach(thumb.Root, 8, 1.1f * static_cast<float>(item.Order));
    MenuUi::Chip("Rarity", card, {UiIcon::Star, SkinCatalog::RarityKey(item.Rarity), UiArt::Dark, 20},
                 Ui::AtTopEdge({0, -34}, {190, 38}));
    Ui::CreateLocLabel("Name", card, item.NameKey(), {UiTheme::CandyLook(style.Border), 36, Ui::OnCapitals, 0.55f},
                       Ui::AtBottomEdge({0, 204}, {width - 40, 48}));
    RectTransform& kind =
        MenuUi::Chip("Slot", card,
                     {CosmeticCatalog::SlotIcon(item.Slot), CosmeticCatalog::SlotNameKey(item.Slot), UiArt::Glass, 18},
                     Ui::AtBottomEdge({-64, 162}, {140, 32}))
            .Root;
    UiButton& tryOn = Ui::CreateButton("Try", card, {"shop.try_on", UiArt::White, UiIcon::TryOn},
                                       Ui::AtBottomEdge({0, 114}, Ui::ButtonArea(UiButtonSize::Small, 190)));
    tryOn.Clicked = [this, &item] { TryOn(item); };

    ShowcaseCard made{.Def = &item, .OldPrice = AddOldPrice(card, item), .Slot = kind, .Art = thumb.Root};
    // Shared by the price button and the "owned" chip, which replace each other when the item is
    // bought.
    const UiPlace foot = Ui::AtBottomEdge({0, 54}, {width - 60, 53});
    made.Buy = MenuUi::PriceButton("Buy", card, PlayerCosmetics::PriceOf(item), UiArt::Green, foot);
    // The handler takes its own copy of the art handle, because the record it comes from is a
    // local variable.
    made.Buy->Clicked = [this, &item, art = made.Art] { BuyCosmetic(item, art); };
    made.Owned = MenuUi::Chip("Owned", card, {UiIcon::Check, "shop.owned", UiArt::Green, 24}, foot).Root;
    showcaseCards.push_back(made);
}

void ShopPage::RefreshShowcase() {
    // After midnight these items are no longer today's selection, so the discount banner goes,
    // while the cards stay and are judged one by one below.
    showcaseDeal->Object().SetActive(day == DailyRewards::Today());
    for (const ShowcaseCard& card : showcaseCards) {
        const bool isOwned = PlayerCosmetics::Owns(card.Def);
        card.Buy->SetVisible(!isOwned);
        card.Owned->Object().SetActive(isOwned);
        // Asks the catalog's current showcase and not the page's day. An item that is offered
        // again the next day keeps its crossed-out price, while one that dropped out loses it.
        const bool isDeal = !isOwned && PlayerCosmetics::InShowcase(*card.Def);
        card.OldPrice->Object().SetActive(isDeal);
        // Makes room for the old price on the right, or centres the chip when there is none. The
        // height is read back, so it is set in BuildShowcaseCard only.
        card.Slot->SetPosition({isDeal ? -64.0f : 0.0f, card.Slot->Position().y});
        // Owned items have their button hidden, so no price is worked out for them.
        if (!isOwned) ShowPrice(*card.Buy, PlayerCosmetics::PriceOf(*card.Def));
    }
}

void ShopPage::TryOn(const CosmeticDef& item) {
    if (WardrobePage* wardrobe = Menu().OpenPage<WardrobePage>()) wardrobe->ShowItem(&item);
}

// Checks that the item can be bought, then hands the payment to the confirmation as a callback.
// The callback doesn't refresh the card itself; that is left to the listeners registered in Build.
void ShopPage::BuyCosmetic(const CosmeticDef& item, const Ref<RectTransform>& art) {
    if (!PlayerCosmetics::CanBuy(item)) return;
    const auto pay = [page = Ref(*this), &item, art] {
        // Time may have passed since the question was asked, so the page is tested again, and Buy
        // has the last word. If it fails, there is no toast and no animation.
        if (!page || page->IsClosing() || !PlayerCosmetics::Buy(item)) return;
        constexpr int Pieces = 6;
        constexpr float PieceSize = 44;
        const MainMenu& menu = page->Menu();
        Haptics::Impact(false);
        UiToasts::ShowKey("wardrobe.bought_toast", ToastKind::Reward, {LocKey{item.NameKey()}});
        // The purchase is already complete here. If the artwork is gone, just the flying stars are
        // left out.
        if (art)
            RewardFlight::Launch(menu.FlightLayer(), {UiArt::Star(), Pieces, PieceSize},
                                 ProgressionUi::FlightPoint(menu, *art), menu.Profile().AvatarRect(), {});
    };
    // The price is passed as a function and not as a number, so it is worked out when it is asked
    // for. A discount can end while the question is open.
    Purchase::Ask(Menu(), {"wardrobe.confirm_buy", LocKey{item.NameKey()}, "shop.buy",
                           [&item] { return PlayerCosmetics::PriceOf(item); }, pay});
}
