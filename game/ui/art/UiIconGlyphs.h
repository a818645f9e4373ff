#pragma once

#include "game/ui/art/UiIcon.h"

class SdfCanvas;

// White pictograms with a soft shadow, on canvases of 128 x 128 pixels.
namespace UiIconGlyphs {
// A plain disc for numbers that nobody knows.
void Paint(SdfCanvas& canvas, UiIcon icon);
// The two currencies are painted in colour.
void PaintDrop(SdfCanvas& canvas);
void PaintGem(SdfCanvas& canvas);
} // namespace UiIconGlyphs
