// The strip below the cards: the selected item's name and origin, and the buttons to wear, remove or buy it.

#include "game/menu/MainMenu.h"
#include "game/menu/MenuUi.h"
#include "game/player/PlayerWallet.h"
#include "game/player/cosmetics/PlayerCosmetics.h"
#include "game/player/cosmetics/SkinCatalog.h"
#include "game/screens/CosmeticArt.h"
#include "game/screens/shop/Purchase.h"
#include "game/screens/wardrobe/WardrobePage.h"
#include "game/ui/UiButton.h"
#include "game/ui/UiToasts.h"
#include "game/ui/art/BootArt.h"
#include "game/ui/art/BootMascot.h"
#include "game/ui/text/LocalizedText.h"

namespace {
// The strip has three zones from left to right: the thumbnail, the texts from about 160 to 602,
// and the actions. The widest action is 230 and ends 24 before the right edge, so it starts at
// 626. Longer texts would run into it.
constexpr Vec2 StripSize{880, 146}, ChipSize{150, 34};

// Anchor and pivot are both on the left, so x is the distance from the strip's edge to the start
// of the element. The second chip's 318 is thus 160 + 150 plus a gap of 8.
UiPlace Row(Vec2 position, Vec2 size) {
    return {.Anchor = Ui::Left, .Pivot = Ui::Left, .Position = position, .Size = size};
}

// Owned items are just called owned, except starter items, which keep their own source text. For
// the others the source is given, with the discount added while the item is in today's showcase.
std::string SourceOf(const CosmeticDef& item) {
    if (PlayerCosmetics::Owns(&item))
        return item.Source == CosmeticSource::Starter ? CosmeticCatalog::SourceText(item) : Loc::Get("wardrobe.owned");
    std::string text = CosmeticCatalog::SourceText(item);
    if (PlayerCosmetics::InShowcase(item))
        text += " • " + Loc::Format("wardrobe.deal", {PlayerCosmetics::ShowcaseDiscount});
    return text;
}
} // namespace

// Creates the strip with empty texts and stores handles to its parts. RefreshInfo fills them in
// for the selected item and sets the rarity chip's colour, so the style given here doesn't last.
void WardrobePage::BuildInfo() {
    info = Ui::CreateRect("Info", *panel, {.Anchor = Ui::Bottom, .Position = {0, 98}, .Size = StripSize});
    Ui::CreateInset("Well", *info, true, 36, {.Size = StripSize});
    infoThumbSlot = Ui::CreateRect("ThumbSlot", *info, {.Anchor = Ui::Left, .Position = {84, 0}, .Size = Vec2(128)});
    Ui::CreateImage("Glow", *infoThumbSlot, BootArt::SoftDisc(), Color::White.WithAlpha(0.35f), {.Size = {170, 140}});
    infoName = Ui::CreateLabel("Name", *info, {}, {UiTheme::CandyLook(UiTheme::PurpleDeep), 38, Ui::LeftOfCenter, 0.5f},
                               Row({162, 36}, {430, 50}));
    const MenuUi::ChipParts rarity =
        MenuUi::Chip("Rarity", *info, {UiIcon::Star, {}, UiArt::Green, 16.5f}, Row({160, -8}, ChipSize));
    infoRarityChip = rarity.Root;
    infoRarity = rarity.Text;
    const MenuUi::ChipParts slot =
        MenuUi::Chip("Slot", *info, {UiIcon::Hat, {}, UiArt::Glass, 16.5f}, Row({318, -8}, ChipSize));
    infoSlot = slot.Text;
    infoSlotIcon = *slot.Icon;
    infoSource = Ui::CreateLabel("Source", *info, {}, {UiTheme::BodyOnDark(), 19, Ui::LeftOfCenter, 0.65f},
                                 Row({162, -46}, {440, 28}));
    infoSource->SetTint(Color::White.WithAlpha(0.9f));
    AddActions();
}

void WardrobePage::AddActions() {
    // Every action is placed at the same spot on the right, so they would cover each other if
    // RefreshInfo didn't hide those that don't apply.
    const auto right = [](Vec2 size) { return Ui::At(Ui::Right, {-24, 0}, size); };
    wearButton = Ui::CreateButton("Wear", *info, {"wardrobe.wear", UiArt::Green, UiIcon::Check, 24}, right({216, 56}));
    wearButton->Clicked = [this] { OnWear(); };
    // This price lasts only until RefreshInfo sets that of the selected item.
    buyButton = MenuUi::PriceButton("Buy", *info, Price::Damla(100), UiArt::Green, right({216, 56}));
    buyButton->Clicked = [this] { OnBuy(); };
    removeButton =
        Ui::CreateButton("Remove", *info, {"wardrobe.remove", UiArt::Orange, UiIcon::Close, 21}, right({216, 54}));
    removeButton->Clicked = [this] { OnRemove(); };
    wornChip = MenuUi::Chip("Worn", *info, {UiIcon::Check, "wardrobe.worn", UiArt::Green, 24}, right({230, 56})).Root;
    const MenuUi::ChipParts lock =
        MenuUi::Chip("Locked", *info, {UiIcon::Lock, {}, UiArt::Glass, 22}, right({230, 56}));
    lockChip = lock.Root;
    lockText = lock.Text;
}

void WardrobePage::ShowThumb(const CosmeticDef* item) {
    // Saves rebuilding the picture when a refresh doesn't change the selection. A null item is a
    // valid choice that has a picture too, so comparing pointers isn't enough: infoThumb tells
    // whether anything has been built yet.
    if (infoThumb && item == thumbOf) return;
    thumbOf = item;
    if (infoThumb) infoThumb->Object().Destroy();
    const CosmeticArt::ThumbParts thumb = CosmeticArt::Thumb(*infoThumbSlot, item, 116);
    // Turned off because the thumbnail is meant to stand still in this small slot, while the same
    // kind of mascot hops on the shop's cards.
    if (thumb.Mascot) thumb.Mascot->IdleHops = false;
    infoThumb = thumb.Root;
}

// Fills the strip for the current slot and its selection, where null stands for wearing nothing.
// Does nothing before BuildInfo has run or once the page is closing.
void WardrobePage::RefreshInfo() {
    if (!info || IsClosing()) return;
    const CosmeticSlot slot = Current().Slot;
    const CosmeticDef* item = Current().Selected;
    ShowThumb(item);
    LocalizedText::Bind(*infoSlot, CosmeticCatalog::SlotNameKey(slot));
    Ui::ShowIcon(*infoSlotIcon, CosmeticCatalog::SlotIcon(slot), 0.52f * ChipSize.y);
    LocalizedText::Bind(*infoName, item ? item->NameKey() : "wardrobe.none");
    LocalizedText::Bind(*infoRarity, item ? SkinCatalog::RarityKey(item->Rarity) : "wardrobe.none_rarity");
    const UiArt::PillStyle& style = item ? SkinCatalog::RarityStyle(item->Rarity) : UiArt::Purple;
    // Swaps the chip's background for one in the rarity's colour and keeps the chip itself. The
    // radius of 17, half the height of 34, gives round ends. The lookup depends on the child being
    // named "Art".
    infoRarityChip->Object().Find("Art")->Get<Image>()->SetSprite(UiArt::Pill(ChipSize, ChipSize.y / 2, style));
    // Bound as a function that holds the item's pointer, so the text is put together from
    // ownership and showcase whenever the function is called.
    if (item)
        LocalizedText::Bind(*infoSource, [item] { return SourceOf(*item); });
    else
        LocalizedText::Bind(*infoSource, "wardrobe.none_desc");

    // The empty choice counts as owned, since there is nothing to buy. It counts as worn when the
    // slot has its default equipped.
    const bool owned = !item || PlayerCosmetics::Owns(item);
    const bool worn =
        item ? PlayerCosmetics::IsEquipped(*item) : PlayerCosmetics::Equipped(slot) == CosmeticCatalog::DefaultId(slot);
    // A worn item gets either the remove button or the plain "worn" chip, depending on whether its
    // slot can be empty. The wear button needs the opposite of worn, so these three never appear
    // together.
    const bool removable = worn && item && CosmeticCatalog::CanBeEmpty(slot);
    const bool buyable = item && PlayerCosmetics::CanBuy(*item);
    // Reading the item's source needs no null test, because a null item is always owned and the
    // condition stops there.
    const bool locked = !owned && item->Source == CosmeticSource::Level;
    wearButton->SetVisible(owned && !worn);
    // With the empty choice selected, the same button takes off what is being worn, so its label
    // changes.
    wearButton->SetLabelKey(item ? "wardrobe.wear" : "wardrobe.take_off");
    removeButton->SetVisible(removable);
    wornChip->Object().SetActive(worn && !removable);
    buyButton->SetVisible(buyable);
    lockChip->Object().SetActive(locked);
    if (locked) LocalizedText::Bind(*lockText, "wardrobe.unlock_at", {item->UnlockLevel});
    // Past this point the item can't be null, because buyable includes that test.
    if (!buyable) return;
    const Price price = PlayerCosmetics::PriceOf(*item);
    MenuUi::SetPrice(*buyButton, price);
    buyButton->SetStyle(PlayerWallet::CanAfford(price) ? UiArt::Green : UiArt::Orange, 36);
}

// Applies the selection: the empty choice clears the slot, and an item is equipped. If equipping
// fails, it returns without a toast or celebration.
void WardrobePage::OnWear() {
    const CosmeticDef* item = Current().Selected;
    const CosmeticSlot slot = Current().Slot;
    if (!item) {
        PlayerCosmetics::Unequip(slot);
        UiToasts::ShowKey("wardrobe.removed_toast", ToastKind::Info, {LocKey{CosmeticCatalog::SlotNameKey(slot)}});
    } else {
        if (!PlayerCosmetics::Equip(item)) return;
        UiToasts::ShowKey("wardrobe.worn_toast", ToastKind::Success, {LocKey{item->NameKey()}});
    }
    // True just for items of rarity Epic or higher. The empty choice gives false, without reading
    // a rarity.
    Celebrate(item && item->Rarity >= Rarity::Epic);
}

void WardrobePage::OnRemove() {
    // Has to be a reference, so that clearing the selection changes the page's own state. It is
    // cleared before Unequip, so a refresh from then on already finds the empty choice.
    SlotPage& page = Current();
    page.Selected = nullptr;
    PlayerCosmetics::Unequip(page.Slot);
    UiToasts::ShowKey("wardrobe.removed_toast", ToastKind::Info, {LocKey{CosmeticCatalog::SlotNameKey(page.Slot)}});
    RefreshAll();
    PreviewCurrent(true);
}

void WardrobePage::OnBuy() {
    const CosmeticDef* item = Current().Selected;
    if (!item || !PlayerCosmetics::CanBuy(*item)) return;
    // Holds the item that was selected at the click. Choosing another card later doesn't change
    // what is bought, nor the price, which is looked up for this same item.
    const auto pay = [page = Ref(*this), item] {
        if (!page || page->IsClosing() || !PlayerCosmetics::Buy(*item)) return;
        UiToasts::ShowKey("wardrobe.bought_toast", ToastKind::Reward, {LocKey{item->NameKey()}});
        page->Celebrate(true);
    };
    Purchase::Ask(Menu(), {"wardrobe.confirm_buy", LocKey{item->NameKey()}, "shop.buy",
                           [item] { return PlayerCosmetics::PriceOf(*item); }, pay});
}
