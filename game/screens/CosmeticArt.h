#pragma once

#include "engine/base/Color.h"
#include "game/player/Rarity.h"

class BootMascot;
class RectTransform;
class Sprite;
struct CosmeticDef;

// How things to wear are shown, wherever one sees them.
namespace CosmeticArt {
struct ThumbParts {
    RectTransform& Root;
    BootMascot* Mascot; // that wears it: only for eyes and mouths
};
// A square in the middle of the parent. Without an item it shows the choice to wear none.
ThumbParts Thumb(RectTransform& parent, const CosmeticDef* item, float size);
// What the square shows of everything but eyes and mouths.
Sprite* Picture(const CosmeticDef& item);
Color Glow(Rarity rarity);
} // namespace CosmeticArt
