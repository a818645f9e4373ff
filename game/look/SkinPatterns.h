#pragma once

#include "engine/base/Color.h"
#include "engine/base/Math.h"
#include "game/player/cosmetics/CosmeticCatalog.h"

#include <memory>
#include <vector>

class Material;
class Sprite;
class Texture;

// Patterns on the jelly of a creature. A skin's id decides every chance in it, so it looks the same everywhere.
namespace SkinPatterns {
// How a pattern lies on the body; the shader gets the number.
enum class Mode {
    Off,
    Tile,   // seen from above, its origin at the top of the body
    Band,   // stripes by height
    Angular // around the body, rows by height
};
Mode ModeOf(SkinPattern pattern);

struct Painted {
    std::unique_ptr<::Texture> Texture;
    int Width = 0, Height = 0;
    std::vector<Color> Pixels; // row 0 is the bottom row
};
const Painted& Get(const CosmeticDef& skin);
// Sets the skin of a body's material. Anything but a skin takes it off.
void Apply(Material* material, const CosmeticDef* skin);
// A ball of jelly that wears the skin.
Sprite& Preview(const CosmeticDef& skin, int size);

// The colour at a point of the body at rest. Shaders map patterns in the same way.
Color Sample(const Painted& pattern, Mode mode, Vec3 rest, float scale);
void ResetStatics();
} // namespace SkinPatterns
