#pragma once

#include "engine/text/DistanceField.h"

#include <cstdint>
#include <span>
#include <vector>

struct FT_FaceRec_;
struct FT_LibraryRec_;

// Draws glyphs of font files as distance fields. Each thread needs its own painter.
class GlyphPainter {
public:
    GlyphPainter();
    ~GlyphPainter();
    GlyphPainter(const GlyphPainter&) = delete;
    GlyphPainter& operator=(const GlyphPainter&) = delete;

    struct Job {
        std::span<const std::uint8_t> File;
        std::uint32_t Glyph = 0;
        float PixelsPerEm = 0;    // resolution of the glyph picture
        int Left = 0, Bottom = 0; // lower left corner of the picture, in pixels from the pen
        int Width = 0, Height = 0;
        float Reach = 0, Grow = 0; // range of the distances and extra boldness, in pixels
    };
    // Paints a glyph. Returns its rows from bottom to top.
    std::vector<std::uint8_t> Paint(const Job& job);

private:
    FT_FaceRec_* Open(std::span<const std::uint8_t> file);

    struct OpenFile {
        const std::uint8_t* Data;
        FT_FaceRec_* Face;
    };
    FT_LibraryRec_* library = nullptr;
    std::vector<OpenFile> files;
    std::vector<std::uint8_t> coverage;
    DistanceField field;
};
