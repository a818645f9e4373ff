/*
 * Builds the square pictures of cosmetic items and picks the glow colour for a rarity. Thumb
 * splits three ways: without an item it draws an icon, for eyes and mouths it dresses a mascot
 * through AddFace, and for the rest it shows the flat sprite from PictureOf. Prepare takes the
 * same split without creating widgets, and both go through PictureOf and Porthole, so they ask for
 * the same sprites.
 */
#include "game/screens/CosmeticArt.h"

#include "engine/ui/ClipArea.h"
#include "game/look/SkinPatterns.h"
#include "game/player/cosmetics/CosmeticCatalog.h"
#include "game/ui/Ui.h"
#include "game/ui/art/BootMascot.h"
#include "game/ui/art/UiIcons.h"

namespace {
constexpr float WholeFigure = 180; // size in layout units; below it, pictures of eyes and mouths show only the face

struct Porthole {
    explicit Porthole(float size) : Inside(size - 2 * RimWidth) {}

    static constexpr float RimWidth = 4;
    float Inside; // inner diameter of the round frame around a picture
    // Both sprites are initialised from Inside, so Inside must stay declared above them. A picture
    // of 100 has an inside of 92, and the rim adds 4 on either side.
    Sprite* Glass = UiArt::SolidPill(Vec2(Inside), Inside / 2);
    Sprite* Rim = UiArt::RoundRing(Vec2(Inside), Inside / 2, Inside / 2, RimWidth);
};

RectTransform& AddPorthole(RectTransform& thumb, float size) {
    constexpr Color Behind{0.62f, 0.86f, 1}, RimColor{0.06f, 0.05f, 0.24f, 0.85f};
    const Porthole art(size);
    Image& porthole = Ui::CreateImage("Porthole", thumb, art.Glass, Behind, {.Size = Vec2(art.Inside)});
    // The face becomes a child of this masked image, while the rim is its sibling and stays
    // outside the mask.
    porthole.Object().Add<PictureMask>();
    Ui::CreateImage("Rim", thumb, art.Rim, RimColor, {.Size = Vec2(size)});
    return porthole.Rect();
}

BootMascot& AddFace(RectTransform& thumb, const CosmeticDef& item, float size) {
    const bool isEyes = item.Slot == CosmeticSlot::Eyes;
    float figure = 1.02f * size, ground = -0.4f * size;
    RectTransform* room = &thumb;
    if (size < WholeFigure) {
        room = &AddPorthole(thumb, size);
        figure = (isEyes ? 2.3f : 3.2f) * size;
        // The offset is a share of the enlarged figure, not of the picture: eyes at size 100 give
        // a figure of 230 moved down by 64.4, which brings the face into the frame.
        ground = (isEyes ? -0.28f : -0.205f) * figure;
    }
    BootMascot& mascot = BootMascot::Create("Mascot", *room, MascotKind::Blue, figure, {0, ground});
    // Starts from the classic face and replaces just the item's slot, so the other feature stays
    // neutral.
    mascot.SetOutfit(CosmeticLook{.Eyes = std::string(CosmeticCatalog::ClassicEyes),
                                  .Mouth = std::string(CosmeticCatalog::ClassicMouth)}
                         .With(item.Slot, item.Id));
    mascot.LookAt(Vec2(0.0f));
    return mascot;
}

bool IsOfFace(const CosmeticDef& item) { return item.Slot == CosmeticSlot::Eyes || item.Slot == CosmeticSlot::Mouth; }

Sprite* PictureOf(const CosmeticDef& item) {
    constexpr int PatternPixels = 192;
    if (item.Slot == CosmeticSlot::Skin) return &SkinPatterns::Preview(item, PatternPixels);
    // An item without an icon of its own gets the general icon of its slot.
    Sprite* icon = CosmeticCatalog::Icon(&item);
    return icon ? icon : UiIcons::Get(CosmeticCatalog::SlotIcon(item.Slot));
}
} // namespace

void CosmeticArt::Prepare(const CosmeticDef& item, float size) {
    if (!IsOfFace(item))
        PictureOf(item);
    else if (size < WholeFigure)
        Porthole{size};
}

CosmeticArt::ThumbParts CosmeticArt::Thumb(RectTransform& parent, const CosmeticDef* item, float size) {
    RectTransform& thumb = Ui::CreateRect("Thumb", parent, {.Size = Vec2(size)});
    if (!item) {
        Ui::CreateIcon("None", thumb, UiIcon::NoneSign, {.Size = Vec2(0.55f * size)}, Color::White.WithAlpha(0.75f));
        return {thumb, nullptr};
    }
    if (IsOfFace(*item)) return {thumb, &AddFace(thumb, *item, size)};
    Ui::CreateImage(item->Slot == CosmeticSlot::Skin ? "Ball" : "Icon", thumb, PictureOf(*item), Color::White,
                    {.Size = Vec2(size)})
        .SetKeepsAspect(true);
    return {thumb, nullptr};
}

Color CosmeticArt::Glow(Rarity rarity) {
    switch (rarity) {
    case Rarity::Common:
        // Falls through to the pale white glow after the switch.
        break;
    case Rarity::Rare:
        return {0.55f, 0.85f, 1, 0.5f};
    case Rarity::Epic:
        return {0.9f, 0.6f, 1, 0.55f};
    case Rarity::Legendary:
        return {1, 0.9f, 0.45f, 0.65f};
    }
    return {1, 1, 1, 0.32f};
}
