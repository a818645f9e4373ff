#pragma once

#include "engine/base/Math.h"
#include "engine/base/Ref.h"
#include "engine/render/Texture.h"

#include <cstdint>

// Texture pages shared by all canvases. The sprites and letters that are on screen get packed into them, so that a
// whole screen is drawn with few texture changes. Textures that are large, repeat, hold other data than plain colours
// or are repainted often stay separate.
namespace CanvasAtlas {
struct Picture {
    Ref<Texture> Page; // the atlas page with the picture
    // Texture coordinates of the picture's lower left corner, and the size of one texel.
    Vec2 Origin{0.0f}, PerTexel{0.0f};
    Rect Visible; // the part worth drawing, in texels: everything around it is transparent
};

const Picture& Find(Texture& texture);
// A letter's distance field; null until it is ready.
const Picture* FindGlyph(std::uint32_t picture);
// A white texel, for drawing plain colours.
const Picture& White();

// A number that changes when all pages were packed again. Whatever was drawn from them must then be redrawn.
std::uint32_t Version();
// Copies repainted textures to their pages. Called by Canvas::RebuildAll before drawing.
void Refresh();
// Packs all pages again when they hold much that is no longer shown. Returns true when everything must be redrawn.
bool Tidy();

int PageCount();
void ResetStatics();
} // namespace CanvasAtlas
