#pragma once

class SdfCanvas;
enum class UiIcon;

// Paints white icons with a soft shadow, on canvases of 128 x 128 pixels.
namespace UiIconGlyphs {
// Paints an icon, or a plain disc when its number is unknown.
void Paint(SdfCanvas& canvas, UiIcon icon);
// Paint the icons of the two currencies, in colour.
void PaintDrop(SdfCanvas& canvas);
void PaintGem(SdfCanvas& canvas);
} // namespace UiIconGlyphs
