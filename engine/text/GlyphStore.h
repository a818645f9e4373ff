#pragma once

#include "engine/text/GlyphPainter.h"
#include "engine/text/TextLayout.h"

#include <filesystem>

// Owns all glyph pictures. Measuring a text needs only their sizes. Pictures that are going to be drawn are requested
// with Want, and painted on another thread.
namespace GlyphStore {
constexpr float PointSize = 48; // pixels per em: the smallest value that keeps headlines of 100 units crisp
constexpr float Padding = 0.24f * PointSize; // range in pixels over which the distance to a letter's edge is stored
// Width in ems of the empty margin around a letter, enough for the widest outlines and shadows.
constexpr float Margin = 0.125f;

// The picture for a glyph of a font file; its size is known at once. Returns 0 for glyphs without ink, such as spaces.
std::uint32_t Find(int face, std::uint32_t glyph);
std::uint32_t Bold(std::uint32_t picture);

// The picture of the box that replaces a letter missing from all fonts.
std::uint32_t MissingLetter();
constexpr float MissingAdvance = 0.68f; // ems from the start of the box for a missing letter to the next letter

// The picture of a bar with round ends, for striking out text. Its length is given in quarters of an em.
std::uint32_t Bar(int quarters);

// Bounds of the letter itself, without the margin, in ems from the pen.
Rect Ink(std::uint32_t picture);
void Want(std::uint32_t picture);
const GlyphPainter::Job& JobOf(std::uint32_t picture);
// Stores the pictures painted so far, so that the next start need not paint them again.
bool Save(const std::filesystem::path& file);
// A number that changes when all pictures were discarded.
std::uint32_t Edition();
void Reset();
} // namespace GlyphStore
