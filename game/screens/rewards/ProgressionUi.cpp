/*
 * Maps rewards to sprites and colours, and builds the small widgets that show them. The functions
 * keep no state of their own: a widget is created under the parent that is passed in and returned
 * to the caller. Art and PrepareArt belong together, because PrepareArt does the slow loading and
 * painting ahead of the moment when Art needs the picture.
 */
#include "game/screens/rewards/ProgressionUi.h"

#include "engine/render/ImageFile.h"
#include "game/menu/MainMenu.h"
#include "game/menu/MenuUi.h"
#include "game/menu/ShopArt.h"
#include "game/player/cosmetics/CosmeticCatalog.h"
#include "game/player/cosmetics/SkinCatalog.h"
#include "game/player/norbles/NorbleClasses.h"
#include "game/screens/CosmeticArt.h"
#include "game/ui/UiKit.h"
#include "game/ui/art/UiIcons.h"
#include "game/ui/text/LocalizedText.h"

#include <algorithm>
#include <cmath>

namespace {
constexpr float ThumbShare = 0.96f; // size of an item within its picture

Image& CenterImage(std::string name, RectTransform& parent, Sprite* art, float size) {
    Image& image = Ui::CreateImage(std::move(name), parent, art, Color::White, {.Size = Vec2(size)});
    image.SetKeepsAspect(true);
    return image;
}
} // namespace

Sprite* ProgressionUi::FlightSprite(RewardKind kind) {
    switch (kind) {
    case RewardKind::Kristal:
        return UiIcons::Get(UiIcon::Gem);
    case RewardKind::Xp:
        return UiArt::Star();
    case RewardKind::SeasonPoints:
        return UiIcons::Get(UiIcon::Ticket);
    // Damla uses the drop, as do eggs, cosmetics and None, which have no case of their own.
    default:
        return UiIcons::Get(UiIcon::Drop);
    }
}

UiArt::PillStyle ProgressionUi::StyleOf(const RewardDef& reward) {
    switch (reward.Kind) {
    case RewardKind::Damla:
        return UiArt::Blue;
    case RewardKind::Kristal:
        return UiArt::Pink;
    case RewardKind::Egg: {
        const EggDef* egg = reward.EggDef();
        // An egg without a definition is coloured as common, while a cosmetic without one, below,
        // is coloured as rare.
        return SkinCatalog::RarityStyle(egg ? egg->Rarity : Rarity::Common);
    }
    case RewardKind::Cosmetic: {
        const CosmeticDef* item = reward.CosmeticDef();
        return SkinCatalog::RarityStyle(item ? item->Rarity : Rarity::Rare);
    }
    case RewardKind::Xp:
        return UiArt::Gold;
    case RewardKind::SeasonPoints:
        return UiArt::Purple;
    case RewardKind::None:
        break;
    }
    return UiArt::Grey;
}

RectTransform& ProgressionUi::Art(RectTransform& parent, const RewardDef& reward, const UiPlace& place) {
    RectTransform& root = Ui::CreateRect("RewardArt", parent, place);
    // Only the height of the place sets the size of the picture, so a wide place leaves room at
    // its sides.
    const float size = place.Size.y;
    if (reward.Kind == RewardKind::Xp) {
        CenterImage("Star", root, UiArt::Star(), 0.9f * size);
    } else if (const CosmeticDef* item = reward.CosmeticDef()) {
        CosmeticArt::Thumb(root, item, ThumbShare * size);
    } else if (reward.Kind == RewardKind::Egg) {
        const EggDef* egg = reward.EggDef();
        Sprite* picture = egg ? ShopArt::Get(egg->Art) : nullptr;
        // The generic icon is used when the egg has no definition or ShopArt returns no picture
        // for it.
        CenterImage("Egg", root, picture ? picture : UiIcons::Get(UiIcon::Egg), 1.08f * size)
            .Rect()
            .SetPosition({0, 2});
    } else {
        // A cosmetic gets this far only without a definition, because the branch above takes the
        // others.
        const float share = reward.Kind == RewardKind::Cosmetic ? 0.7f : 0.92f;
        Image& icon = CenterImage("Icon", root, UiIcons::Get(reward.Icon()), share * size);
        if (reward.Kind == RewardKind::SeasonPoints) icon.SetTint(TicketTint);
    }
    return root;
}

// The reward is taken by value, because the coroutine still reads it after its first suspension,
// when the caller's object may be gone.
Task<> ProgressionUi::PrepareArt(const MainMenu&, RewardDef reward, float size) {
    if (const EggDef* egg = reward.EggDef()) co_await ShopArt::Prepare(egg->Art);
    const CosmeticDef* item = reward.CosmeticDef();
    if (!item) co_return;
    if (item->IsModel()) co_await ImageFile::Prepare(item->Icon);
    co_await NextFrame();
    // The size must be the same product as in Art, or the prepared picture wouldn't match: a size
    // of 100 is painted at 96.
    CosmeticArt::Prepare(*item, ThumbShare * size);
}

Label& ProgressionUi::Chip(std::string name, RectTransform& parent, const RewardDef& reward, float fontSize,
                           const UiPlace& place) {
    const MenuUi::ChipParts chip =
        MenuUi::Chip(std::move(name), parent, {reward.Icon(), {}, UiArt::Navy, fontSize}, place);
    // Captures a copy, because the label can ask for its text again later, when the caller's
    // reward may no longer exist.
    LocalizedText::Bind(chip.Text, [reward] { return reward.ShortText(); });
    if (chip.Icon && reward.Kind == RewardKind::SeasonPoints) chip.Icon->SetTint(TicketTint);
    if (chip.Icon && reward.Kind == RewardKind::Xp) {
        chip.Icon->SetSprite(UiArt::Star());
        chip.Icon->SetTint(Color::White);
    }
    return chip.Text;
}

RectTransform& ProgressionUi::Plate(std::string name, RectTransform& parent, const UiArt::PillStyle& style,
                                    float radius, const UiPlace& place) {
    RectTransform& root = Ui::CreateRect(std::move(name), parent, place);
    UiKit::Fit(Ui::CreateImage("Art", root, UiArt::Pill(place.Size, radius, style), Color::White, {}));
    return root;
}

UiArt::PillStyle ProgressionUi::NodeStyle(bool reached) {
    UiArt::PillStyle style = reached ? UiArt::Gold : UiArt::Dark;
    style.Border = Color::White.WithAlpha(reached ? 1 : 0.6f);
    style.BorderWidth = reached ? 4 : 3;
    return style;
}

RectTransform& ProgressionUi::ClaimedOverlay(RectTransform& card, Vec2 size, float radius) {
    constexpr Color Shade{0.05f, 0.02f, 0.16f, 0.5f};
    RectTransform& root = Ui::CreateRect("Claimed", card, {.Size = size});
    // The sprite is only as large as its corners plus a small middle, for example 2 * 21 + 2 = 44
    // for a radius of 20.5. Slicing stretches the middle, so one sprite suits cards of different
    // sizes.
    Ui::CreateFillImage("Shade", root, UiArt::SolidRound(Vec2(2 * std::ceil(radius) + 2), radius, radius), Shade)
        .SetSliced(true, UiArt::MaskDensity);
    // A card 100 high gets a badge of 36, and from a height of about 156 the badge stays at 56.
    const float diameter = std::min(0.36f * size.y, 56.0f);
    UiArt::PillStyle rim = UiArt::Green;
    rim.Border = Color::White;
    Image& badge = Ui::CreateDisc("Badge", root, rim, {.Position = {0, 4}, .Size = Vec2(diameter)});
    Ui::CreateIcon("Check", badge.Rect(), UiIcon::Check, {.Position = {0, 2}, .Size = Vec2(0.55f * diameter)});
    return root;
}
