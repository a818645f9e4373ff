#pragma once

class SdfCanvas;
enum class UiIcon;

// Paints white icons with a soft shadow, on canvases of 128 x 128 pixels.
namespace UiIconGlyphs {
// Unknown icon numbers give a plain disc.
void Paint(SdfCanvas& canvas, UiIcon icon);
// The icons of the two currencies are painted in colour.
void PaintDrop(SdfCanvas& canvas);
void PaintGem(SdfCanvas& canvas);
} // namespace UiIconGlyphs
