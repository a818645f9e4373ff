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

// One thing to wear, or the choice to wear none, on a tile in the colour of its rarity: with its name, and marks that
// tell whether it is worn, new, for sale or still locked.
class CosmeticCard final : public Component {
public:
    // The position is that of the card's middle, counted from the parent's upper left corner.
    static CosmeticCard& Create(RectTransform& parent, CosmeticSlot slot, const CosmeticDef* item, Vec2 size,
                                Vec2 position);
    static Sprite* Rim(Vec2 size); // of the selected one; painting it takes its time

    const CosmeticDef* Def = nullptr; // none is the empty choice
    CosmeticSlot Slot = CosmeticSlot::Hat;
    Ref<UiButton> Button;
    Ref<BootMascot> Mascot; // that shows eyes and mouths
    UiSpring Pop{1};        // of the scale; a push makes it bounce
    bool Selected = false;
    float Appear = 1; // the scale while a page builds up

    RectTransform& Root() const { return *root; }
    void Refresh(); // after every change of what the player owns, wears or selected
    void Update() override;

private:
    void Build(Vec2 size);
    void AddShine(RectTransform& content, Vec2 size);
    void AddMarks(RectTransform& content);
    void ShowPrice();

    Ref<RectTransform> root, thumb, shine, equipped, newMark, price, lock, deal;
    Ref<Image> frame, priceIcon;
    Ref<Label> priceText, lockText;
    float clock = 0; // seconds
};
