#pragma once

#include "engine/scene/Component.h"
#include "engine/ui/RectTransform.h"
#include "game/player/cosmetics/CosmeticCatalog.h"
#include "game/ui/effects/UiAnim.h"

class BootMascot;
class Image;
class Label;
class Sprite;
class UiButton;

// Card for one cosmetic item, or for wearing nothing in that slot. Shows the name on a tile in the colour of the item's
// rarity, and marks that tell whether the item is worn, new, for sale or locked.
class CosmeticCard final : public Component {
public:
    // `position` is the card's centre, relative to the parent's top left corner.
    static CosmeticCard& Create(RectTransform& parent, CosmeticSlot slot, const CosmeticDef* item, Vec2 size,
                                Vec2 position);
    static Sprite* Rim(Vec2 size); // frame of the selected card; slow to paint the first time

    const CosmeticDef* Def = nullptr; // the item on the card; null: the card for wearing nothing
    CosmeticSlot Slot = CosmeticSlot::Hat;
    Ref<UiButton> Button;
    Ref<BootMascot> Mascot; // the mascot that wears the item, if it is eyes or a mouth; null for other items
    UiSpring Pop{1};        // scale of the card; add velocity to make it bounce
    bool Selected = false;
    float Appear = 1; // scale of the card while the page opens, 0..1

    RectTransform& Root() const { return *root; }
    void Refresh(); // updates the card; call after the player's items, outfit or selection have changed
    void Update() override;

private:
    void Build(Vec2 size);
    void AddShine(RectTransform& content, Vec2 size);
    void AddMarks(RectTransform& content);
    void ShowPrice();

    Ref<RectTransform> root, thumb, shine, equipped, newMark, price, lock, deal;
    Ref<Image> frame, priceIcon;
    Ref<Label> priceText, lockText;
    float clock = 0; // seconds, for the card's animations
};
