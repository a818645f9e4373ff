/*
 * Builds a card for one cosmetic item or for an empty slot, and keeps its marks and animations
 * current. Create stores the slot and item, lets Build make the widgets, then calls Refresh to
 * decide which of them show. Refresh reads the player's state and runs on demand, while Update
 * runs the frame, bounce, shine and badge animations from one shared clock. Selected links the
 * two: Update shows the frame from it, but the "new" mark follows it only at the next Refresh.
 */
#include "game/screens/CosmeticCard.h"

#include "engine/base/Random.h"
#include "engine/ui/ClipArea.h"
#include "game/menu/MenuUi.h"
#include "game/player/PlayerWallet.h"
#include "game/player/cosmetics/PlayerCosmetics.h"
#include "game/player/cosmetics/SkinCatalog.h"
#include "game/screens/CosmeticArt.h"
#include "game/ui/UiButton.h"
#include "game/ui/art/BootArt.h"
#include "game/ui/art/BootMascot.h"
#include "game/ui/art/UiIcons.h"
#include "game/ui/art/UiJellyBody.h"
#include "game/ui/effects/UiFx.h"
#include "game/ui/text/LocalizedText.h"

#include <algorithm>
#include <cmath>
#include <fmt/format.h>

namespace {
// Layout units: width of the golden frame, and from the card's edge to the frame's middle.
constexpr float RimWidth = 8, RimOff = 4;
constexpr float ThumbLift = 22; // layout units from the card's centre up to the picture's
constexpr Color NotOwned{0.78f, 0.74f, 0.9f}, Chosen{1, 0.84f, 0.2f};

const UiArt::PillStyle& StyleOf(const CosmeticDef* item) {
    return item ? SkinCatalog::RarityStyle(item->Rarity) : UiArt::Purple;
}

void Show(const Ref<RectTransform>& mark, bool on) { mark->Object().SetActive(on); }

// Returns the discount as a text, such as "-25%". Turkish puts the percent sign before the number.
std::string DiscountText() {
    // The pattern is chosen at run time, so fmt cannot check it while compiling and needs
    // fmt::runtime.
    return fmt::format(fmt::runtime(Loc::CurrentCode() == "tr" ? "-%{}" : "-{}%"), PlayerCosmetics::ShowcaseDiscount);
}
} // namespace

CosmeticCard& CosmeticCard::Create(RectTransform& parent, CosmeticSlot slot, const CosmeticDef* item, Vec2 size,
                                   Vec2 position) {
    RectTransform& root = Ui::CreateRect(fmt::format("Card_{}", item ? item->Id : "none"), parent,
                                         {.Anchor = Ui::TopLeft, .Position = position, .Size = size});
    CosmeticCard& card = root.Object().Add<CosmeticCard>();
    card.root = root;
    card.Slot = slot;
    // Keeps the pointer, so the item must outlive the card.
    card.Def = item;
    // A random start keeps neighbouring cards from pulsing and shining in step.
    card.clock = Random::Range(0.0f, 4.0f);
    // Build reads root and Def, and Refresh uses the widgets that Build makes, so this order
    // matters.
    card.Build(size);
    card.Refresh();
    return card;
}

Sprite* CosmeticCard::Rim(Vec2 size) {
    const float radius = UiKit::BeanRadius(size) + RimOff;
    // Paints a square just large enough for the four corners; slicing stretches it to the card. A
    // radius of 30 gives a side of 62, which leaves 2 units between the corners to stretch.
    return UiArt::RoundRing(Vec2(2 * std::ceil(radius) + 2), radius, radius, RimWidth);
}

void CosmeticCard::Build(Vec2 size) {
    const Vec2 around = size + 2 * RimOff;
    // A card 200 wide gives 208 around it and an image of 224, so the image reaches 12 units past
    // the card on either side.
    frame = Ui::CreateImage("Selected", *root, Rim(size), Chosen, {.Size = around + 2 * RimWidth});
    frame->SetSliced(true, UiArt::MaskDensity);
    UiButton& button = Ui::CreateButton("Card", *root, {.Style = StyleOf(Def)}, {.Size = size});
    button.Jelly->SetShape(KitShape::Bean);
    Button = button;
    RectTransform& content = *button.Content;
    Ui::CreateImage("Glow", content, BootArt::SoftDisc(), CosmeticArt::Glow(Def ? Def->Rarity : Rarity::Common),
                    {.Position = {0, ThumbLift}, .Size = size * Vec2(0.95f, 0.75f)});
    if (Def && Def->Rarity == Rarity::Legendary) AddShine(content, size);

    // The picture leaves room for the name and the price below it.
    const auto art = CosmeticArt::Thumb(content, Def, std::min(size.x - 40, size.y - 68));
    // A card of 160 by 190 gets a picture of 120, the smaller of 120 and 122.
    art.Root.SetPosition({0, ThumbLift});
    thumb = art.Root;
    Mascot = art.Mascot;

    Label& name = *button.Label;
    name.Object().SetName("Name");
    name.Object().MoveToFront(); // the name is drawn over the bottom of the picture
    name.Rect().SetAnchors(Ui::BottomLeft, Ui::BottomRight);
    name.Rect().SetPivot(Ui::Bottom);
    name.Rect().SetOffsets({10, 9}, {-10, 39});
    Ui::SetFontSize(name, 20, 0.55f);
    // The button's own label serves as the item's name, so it is set through the button.
    button.SetLabelKey(Def ? Def->NameKey() : "wardrobe.none");
    AddMarks(content);
}

void CosmeticCard::AddShine(RectTransform& content, Vec2 size) {
    RectTransform& clip = Ui::CreateRect("ShineClip", content, {});
    Ui::Stretch(clip, -8);
    clip.Object().Add<ClipArea>().SetSoftness({16, 0});
    // Kept in `shine`, which stays null on cards that are not legendary; Update tests for that.
    shine = Ui::CreateImage("Shine", clip, UiArt::Shine(), Color::White.WithAlpha(0.55f),
                            {.Anchor = Ui::Left, .Size = {60, 1.4f * size.y}})
                .Rect();
    shine->SetRotation(-14);
}

void CosmeticCard::AddMarks(RectTransform& content) {
    constexpr float CheckSize = 36; // size of the check mark on an item that is worn, in layout units
    RectTransform& check =
        Ui::CreateRect("Equipped", *root, {.Anchor = Ui::TopRight, .Position = {-10, -10}, .Size = Vec2(CheckSize)});
    UiArt::PillStyle ball = UiArt::Green;
    ball.Border = Color::White;
    ball.BorderWidth = 3.5f;
    Ui::CreateDisc("Ball", check, ball, {.Size = Vec2(CheckSize)});
    Ui::CreateIcon("Check", check, UiIcon::Check, {.Position = {0, 1}, .Size = Vec2(20)});
    equipped = check;

    // Wraps MenuUi::Chip to add a tilt in degrees and still hand back the parts.
    const auto chip = [](const char* name, RectTransform& parent, const UiChip& face, const UiPlace& place,
                         float turn) {
        const MenuUi::ChipParts parts = MenuUi::Chip(name, parent, face, place);
        parts.Root.SetRotation(turn);
        return parts;
    };
    newMark = chip("New", *root, {UiIcon::None, "norbles.new", UiArt::Red, 17},
                   {.Anchor = Ui::TopLeft, .Position = {34, -18}, .Size = {70, 28}}, 8)
                  .Root;
    // Price and lock share this place. They never show together, because one needs a shop item and
    // the other a level item.
    const UiPlace foot{.Anchor = Ui::Bottom, .Position = {0, 52}, .Size = {110, 30}};
    const MenuUi::ChipParts cost = chip("Price", content, {UiIcon::Drop, {}, UiArt::Dark, 18}, foot, 0);
    price = cost.Root;
    priceText = cost.Text;
    priceIcon = cost.Icon;
    const MenuUi::ChipParts level = chip("Lock", content, {UiIcon::Lock, {}, UiArt::Glass, 17}, foot, 0);
    lock = level.Root;
    lockText = level.Text;
    const MenuUi::ChipParts discount = chip("Deal", *root, {UiIcon::Bolt, {}, UiArt::Red, 16},
                                            {.Anchor = Ui::TopRight, .Position = {-40, -18}, .Size = {76, 28}}, -6);
    deal = discount.Root;
    discount.Text.SetText(DiscountText());
    // These three hang over the card's edge: the check mark is 36 wide with its centre 10 inside
    // the corner, so it sticks out by 8.
    for (const Ref<RectTransform>& mark : {equipped, newMark, deal}) mark->Object().Add<UiOverhang>();
}

void CosmeticCard::Refresh() {
    // The card for wearing nothing counts as owned. The later reads of Def depend on this, since
    // they happen only after !isOwned.
    const bool isOwned = !Def || PlayerCosmetics::Owns(Def);
    // Wearing nothing is the current choice when the slot holds no item id.
    Show(equipped, Def ? PlayerCosmetics::IsEquipped(*Def) : PlayerCosmetics::Equipped(Slot).empty());
    Show(newMark, Def && PlayerCosmetics::IsNew(*Def) && !Selected);
    const bool isForSale = !isOwned && Def->Source == CosmeticSource::Shop;
    Show(price, isForSale);
    Show(deal, isForSale && PlayerCosmetics::InShowcase(*Def));
    if (isForSale) ShowPrice();
    const bool isLocked = !isOwned && Def->Source == CosmeticSource::Level;
    Show(lock, isLocked);
    if (isLocked) LocalizedText::Bind(*lockText, "wardrobe.level_short", {Def->UnlockLevel});

    std::vector<Image*> pictures;
    // Finds the flat picture by the names that CosmeticArt::Thumb gives it, "Icon" or "Ball".
    // Renaming them there would end the dimming of items not owned.
    thumb->Object().Collect(pictures, true);
    for (Image* picture : pictures)
        if (picture->Object().Name() == "Icon" || picture->Object().Name() == "Ball")
            picture->SetTint(isOwned ? Color::White : NotOwned);
}

void CosmeticCard::ShowPrice() {
    const Price cost = PlayerCosmetics::PriceOf(*Def);
    // The function keeps its own copy of the price, because `cost` is gone once this method
    // returns.
    LocalizedText::Bind(*priceText, [cost] { return PlayerWallet::Format(cost.Amount); });
    priceIcon->SetSprite(UiIcons::Get(cost.Icon()));
}

void CosmeticCard::Update() {
    const float dt = UiFx::FrameTime(0.1f);
    clock += dt;
    frame->Object().SetActive(Selected);
    // The blend runs from 0 to 0.5, so the frame pulses between gold and a tone halfway to white.
    frame->SetTint(Lerp(Chosen, Color::White, 0.25f + 0.25f * std::sin(5 * clock)));
    // Multiplying the two scales lets a bounce play even while the page is still opening.
    root->SetScale(Pop.Step(1, 380, 12, dt) * Appear);
    if (shine) {
        // One round takes 1.6 / 0.45, about 3.6 seconds. The streak crosses during the first 2.2
        // and then waits, clamped at 1, past the right edge. On a card 160 wide it travels from
        // -60 to 220, so it starts and ends outside.
        const float share = std::fmod(0.45f * clock, 1.6f);
        shine->SetPosition({(root->Size().x + 120) * Clamp01(share) - 60, 0});
    }
    // Pulses between 0.92 and 1.08 of full size, and is skipped while the mark is hidden.
    if (newMark->Object().IsActive()) newMark->SetScale(1 + 0.08f * std::sin(6 * clock));
}
