#pragma once

#include "engine/text/GlyphPainter.h"
#include "engine/text/TextLayout.h"

#include <filesystem>

// Who holds the glyph pictures. Measuring a text needs only their sizes; what is going to be drawn is
// asked for and painted on another thread.
namespace GlyphStore {
constexpr float PointSize = 48;              // pixels of an em: the smallest that keeps a 100 unit headline crisp
constexpr float Padding = 0.24f * PointSize; // pixels from the edge to where distances end
constexpr float Margin = 0.125f;             // ems around a letter: what the widest strokes and shadows reach

// The picture of a face's glyph; its size is known at once. 0 for a glyph without ink.
std::uint32_t Find(int face, std::uint32_t glyph);
std::uint32_t Bold(std::uint32_t picture);

// Stands for a letter that no face has.
std::uint32_t MissingLetter();
constexpr float MissingAdvance = 0.68f; // ems

// Strikes letters out: a bar with round ends, so many quarters of an em long.
std::uint32_t Bar(int quarters);

// Where the letter itself lies, in ems from the pen.
Rect Ink(std::uint32_t picture);
void Want(std::uint32_t picture);
const GlyphPainter::Job& JobOf(std::uint32_t picture);
// Writes what is painted by now, for the next start.
bool Save(const std::filesystem::path& file);
// Changes when all pictures were forgotten.
std::uint32_t Edition();
void Reset();
} // namespace GlyphStore
