#pragma once

#include "engine/base/Math.h"
#include "engine/base/Ref.h"
#include "engine/render/Texture.h"

#include <cstdint>

// Pages that canvases draw from. They take in the sprites and letters that screens really show, so that
// a whole screen is drawn with few changes of texture. Textures that are large, repeat, hold other than
// plain colours or keep being painted again stay on their own.
namespace CanvasAtlas {
struct Picture {
    Ref<Texture> Page;                 // where to read it
    Vec2 Origin{0.0f}, PerTexel{0.0f}; // texture coordinates of its lower left corner, and of a step of one texel
    Rect Visible;                      // its texels that are worth drawing: all around them is transparent
};

const Picture& Find(Texture& texture);
// A letter's distance field; none until it is ready.
const Picture* FindGlyph(std::uint32_t picture);
// One white texel's worth of room, for plain colours.
const Picture& White();

// Changes when everything was packed anew: whoever drew from the pages draws again.
std::uint32_t Version();
// Takes over what was painted since. Canvas::RebuildAll calls it before drawing.
void Refresh();
// Packs anew when the pages hold much that is no longer shown. True when everything has to be drawn again.
bool Tidy();

int PageCount();
void ResetStatics();
} // namespace CanvasAtlas
