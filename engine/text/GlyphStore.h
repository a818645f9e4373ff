#pragma once

#include "engine/text/TextLayout.h"

// Who holds the glyph pictures. Measuring a text needs only their sizes; what is going to be drawn is
// asked for and painted on another thread.
namespace GlyphStore {
constexpr float PointSize = 48;              // pixels of an em: the smallest that keeps a 100 unit headline crisp
constexpr float Padding = 0.24f * PointSize; // pixels that the distances reach

// The picture of a face's glyph; its size is known at once.
std::uint32_t Find(int face, std::uint32_t glyph);
// Where the letter itself lies, in ems from the pen.
Rect Ink(std::uint32_t picture);
void Want(std::uint32_t picture);
void Reset();
} // namespace GlyphStore
