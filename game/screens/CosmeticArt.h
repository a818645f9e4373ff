#pragma once

#include "engine/base/Color.h"
#include "game/player/Rarity.h"

class BootMascot;
class RectTransform;
struct CosmeticDef;

// Creates pictures of cosmetic items, the same way for every screen.
namespace CosmeticArt {
struct ThumbParts {
    RectTransform& Root;
    BootMascot* Mascot; // shows the item; null unless the item is eyes or a mouth
};
// Creates a square picture of the item, centred in the parent. Without an item it shows the sign for "wear nothing".
ThumbParts Thumb(RectTransform& parent, const CosmeticDef* item, float size);
// Loads and paints the art for pictures of this size in advance, so that the first one appears without a delay.
void Prepare(const CosmeticDef& item, float size);
Color Glow(Rarity rarity);
} // namespace CosmeticArt
