#include "engine/text/TextLayout.h"

#include "engine/text/Faces.h"
#include "engine/text/GlyphStore.h"

#include <hb.h>

void TextLayout::Build(std::string_view text, const TextStyle& style, Vec2 rectangle) {
    glyphs.clear();
    lines.clear();
    carets.clear();
    shown = text;
    size = style.Size;
    truncated = false;
    Font& font = style.Face ? *style.Face : Font::Get(FontRole::Body);
    FontLibrary& library = FontLibrary::Current();
    const auto order = library.Order(font.Role(), style.Language);
    float pen = 0;
    if (!order.empty() && library.At(order[0]).Shaper()) {
        hb_buffer_t* buffer = hb_buffer_create();
        hb_buffer_add_utf8(buffer, shown.data(), static_cast<int>(shown.size()), 0, -1);
        hb_buffer_guess_segment_properties(buffer);
        hb_shape(library.At(order[0]).Shaper(), buffer, nullptr, 0);
        unsigned count = 0;
        const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(buffer, &count);
        const hb_glyph_position_t* places = hb_buffer_get_glyph_positions(buffer, nullptr);
        const float unit = library.At(order[0]).Unit();
        for (unsigned index = 0; index < count; ++index) {
            LaidGlyph glyph;
            glyph.Picture = GlyphStore::Find(order[0], infos[index].codepoint);
            glyph.Character = static_cast<int>(infos[index].cluster);
            glyph.Size = size;
            glyph.Quad.X = pen + places[index].x_offset * unit * size;
            if (glyph.Picture) glyphs.push_back(glyph);
            pen += places[index].x_advance * unit * size + style.CharacterSpacing * 0.01f * size;
            if (shown[infos[index].cluster] == ' ') pen += style.WordSpacing * 0.01f * size;
        }
        hb_buffer_destroy(buffer);
        if (count > 0) pen -= style.CharacterSpacing * 0.01f * size;
    }
    if (style.AutoSize && pen > 0) {
        TextStyle fixed = style;
        fixed.AutoSize = false;
        fixed.Size = Clamp(rectangle.x * size / pen, style.MinSize, style.MaxSize);
        Build(text, fixed, rectangle);
        return;
    }
    const float share = style.Align == TextAlign::Left ? 0.0f : style.Align == TextAlign::Center ? 0.5f : 1.0f;
    const float left = (rectangle.x - pen) * share;
    const float high = font.LineHeight() * size;
    float top = rectangle.y;
    if (style.Anchor == TextAnchor::Bottom) top = high;
    if (style.Anchor == TextAnchor::Middle) top = (rectangle.y + high) * 0.5f;
    float baseline = top - font.Ascent() * size;
    if (style.Anchor == TextAnchor::Capline || style.Anchor == TextAnchor::Geometry)
        baseline = (rectangle.y - font.CapHeight() * size) * 0.5f;
    lines.push_back({0, static_cast<int>(shown.size()), baseline, left, pen, baseline + font.Ascent() * size,
                     baseline - font.Descent() * size});
    bounds = {left, lines[0].Bottom, pen, lines[0].Top - lines[0].Bottom};
    Vec2 low(1e9f), up(-1e9f);
    for (LaidGlyph& glyph : glyphs) {
        GlyphStore::Want(glyph.Picture);
        const GlyphPicture& picture = Glyphs::Get(glyph.Picture);
        const Rect letter = GlyphStore::Ink(glyph.Picture);
        const Vec2 origin(left + glyph.Quad.X, baseline);
        glyph.Baseline = baseline;
        glyph.Quad = Rect::FromCorners(origin + picture.Offset * size, origin + (picture.Offset + picture.Size) * size);
        glyph.Ink = Rect::FromCorners(origin + letter.Min() * size, origin + letter.Max() * size);
        low = glm::min(low, glyph.Ink.Min());
        up = glm::max(up, glyph.Ink.Max());
    }
    ink = glyphs.empty() ? bounds : Rect::FromCorners(low, up);
}

Vec2 TextLayout::Preferred(std::string_view text, const TextStyle& style, float) {
    TextLayout layout;
    TextStyle fixed = style;
    fixed.AutoSize = false;
    layout.Build(text, fixed, Vec2(0.0f));
    return layout.TextBounds().Size();
}

Vec2 TextLayout::CaretAt(int position) const {
    for (const LaidGlyph& glyph : glyphs)
        if (glyph.Character >= position) return {glyph.Ink.X, glyph.Baseline};
    return lines.empty() ? Vec2(0.0f) : Vec2(lines[0].Left + lines[0].Width, lines[0].Baseline);
}

int TextLayout::PositionAt(Vec2 point) const {
    for (const LaidGlyph& glyph : glyphs)
        if (point.x < glyph.Ink.Center().x) return glyph.Character;
    return static_cast<int>(shown.size());
}

std::vector<Rect> TextLayout::Selection(int first, int end) const {
    if (lines.empty() || first >= end) return {};
    const float from = CaretAt(first).x, to = CaretAt(end).x;
    return {Rect{from, lines[0].Bottom, to - from, lines[0].Top - lines[0].Bottom}};
}
