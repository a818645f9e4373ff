#pragma once

#include "engine/base/Color.h"
#include "game/player/Rarity.h"

class BootMascot;
class RectTransform;
struct CosmeticDef;

// How things to wear are shown, wherever one sees them.
namespace CosmeticArt {
struct ThumbParts {
    RectTransform& Root;
    BootMascot* Mascot; // that wears it: only for eyes and mouths
};
// A square in the middle of the parent. Without an item it shows the choice to wear none.
ThumbParts Thumb(RectTransform& parent, const CosmeticDef* item, float size);
// Does now what the first square of that size would have to read and paint.
void Prepare(const CosmeticDef& item, float size);
Color Glow(Rarity rarity);
} // namespace CosmeticArt
