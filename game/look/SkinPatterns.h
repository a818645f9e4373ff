#pragma once

#include "engine/base/Color.h"
#include "engine/base/Math.h"
#include "game/player/cosmetics/CosmeticCatalog.h"

#include <memory>
#include <vector>

class Material;
class Sprite;
class Texture;

// Paints patterns for the jelly of creatures. Random details depend only on the skin's id, so a skin looks the same on
// every device.
namespace SkinPatterns {
// How a pattern is mapped to the body. The shader uses the same numbers.
enum class Mode {
    Off,
    Tile,   // repeats around the top of the body, as seen from above
    Band,   // horizontal stripes around the body
    Angular // wrapped around the body: x is the angle, y the height
};
Mode ModeOf(SkinPattern pattern);

struct Painted {
    std::unique_ptr<::Texture> Texture;
    int Width = 0, Height = 0;
    std::vector<Color> Pixels; // pixels of the pattern; row 0 is the bottom row
};
const Painted& Get(const CosmeticDef& skin);
// Sets the skin of a body's material, or removes it if there is no skin.
void Apply(Material* material, const CosmeticDef* skin);
// A picture of a jelly ball with the skin.
Sprite& Preview(const CosmeticDef& skin, int size);

// The pattern's colour at a point of a body at rest. This is the same mapping as in the shader.
Color Sample(const Painted& pattern, Mode mode, Vec3 rest, float scale);
void ResetStatics();
} // namespace SkinPatterns
