/*
 * Turns a glyph's outline into a distance field in two steps. Paint first has FreeType draw the
 * glyph enlarged by Detail into a coverage buffer, then DistanceField reduces that to the size of
 * the picture. Opened faces and the buffer are kept between calls.
 */
#include "engine/text/GlyphPainter.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_OUTLINE_H

GlyphPainter::GlyphPainter() { FT_Init_FreeType(&library); }

GlyphPainter::~GlyphPainter() { FT_Done_FreeType(library); }

FT_FaceRec_* GlyphPainter::Open(std::span<const std::uint8_t> file) {
    // Files are recognised by address, and a failed one is remembered as null. FreeType reads the
    // bytes in place, so they must outlive the painter.
    for (const OpenFile& known : files)
        if (known.Data == file.data()) return known.Face;
    FT_Face face = nullptr;
    if (FT_New_Memory_Face(library, file.data(), static_cast<FT_Long>(file.size()), 0, &face) != 0) face = nullptr;
    files.push_back({file.data(), face});
    return face;
}

std::vector<std::uint8_t> GlyphPainter::Paint(const Job& job) {
    constexpr int Detail = DistanceField::Detail;
    const int wide = job.Width * Detail, high = job.Height * Detail;
    // Clearing the reused buffer also makes a glyph that fails to load come out empty.
    coverage.assign(static_cast<std::size_t>(wide) * high, 0);
    FT_Face face = Open(job.File);
    if (face && FT_Set_Char_Size(face, 0, static_cast<FT_F26Dot6>(job.PixelsPerEm * Detail * 64.0f + 0.5f), 72, 72) == 0
        && FT_Load_Glyph(face, job.Glyph, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP) == 0
        && face->glyph->format == FT_GLYPH_FORMAT_OUTLINE) {
        FT_Outline& outline = face->glyph->outline;
        // Outlines count in 1/64 pixel. A Left of -6 moves the glyph right by 6 x Detail pixels,
        // into the bitmap.
        FT_Outline_Translate(&outline, -job.Left * Detail * 64, -job.Bottom * Detail * 64);
        FT_Bitmap bitmap{};
        bitmap.buffer = coverage.data();
        bitmap.width = static_cast<unsigned>(wide);
        bitmap.rows = static_cast<unsigned>(high);
        bitmap.pitch = -wide; // rows from bottom to top
        bitmap.pixel_mode = FT_PIXEL_MODE_GRAY;
        bitmap.num_grays = 256;
        FT_Outline_Get_Bitmap(library, &outline, &bitmap);
    }
    std::vector<std::uint8_t> distances(static_cast<std::size_t>(job.Width) * job.Height);
    field.Make(coverage.data(), job.Width, job.Height, job.Reach, job.Grow, distances.data());
    return distances;
}
