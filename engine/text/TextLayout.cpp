/*
 * Turns a styled text into placed glyphs, lines and bounds for one rectangle. Build shapes the
 * text and picks a font size, which leaves the matching line breaks in the shared breaker;
 * CutToFit then shortens those lines in place, and PlaceLines converts them to layout units.
 * Shaping and line breaking work in ems, and a length becomes layout units when multiplied by the
 * font size. The breaker and the two direction buffers belong to all layouts together, so the
 * breaker's lines hold only until the next Break, and calls must not overlap on different threads.
 */
#include "engine/text/TextLayout.h"

#include "engine/text/Faces.h"
#include "engine/text/GlyphStore.h"
#include "engine/text/TextLines.h"

#include <unicode/ubidi.h>

namespace {
constexpr float Descenders = 0.2f;   // ems that letters hang below the baseline
constexpr float ArabicHeight = 1.3f; // ems that a line of Arabic needs at least
constexpr float StrokeRoom = 0.06f;  // ems that automatic sizing leaves free for outlines
constexpr float SizeStep = 0.25f;    // step between the sizes that automatic sizing tries
constexpr float Smallest = 0.1f;     // smallest font size of all
constexpr float Slack = 0.01f;       // layout units of overflow that are tolerated

TextLines breaker;
std::vector<UBiDiLevel> levels;
std::vector<std::int32_t> sequence; // clusters of a line from left to right

Font& FontOf(const TextStyle& style) { return style.Face ? *style.Face : Font::Get(FontRole::Body); }

std::shared_ptr<const ShapedText> Shape(std::string_view text, const TextStyle& style) {
    return ShapedText::Of(text, FontOf(style).Role(), style.Language, style.RightToLeft, style.Markup);
}

// Shaped apart from the text, so it has its own default span: it ignores the scale and colour of
// the letters it follows.
std::shared_ptr<const ShapedText> Ellipsis(const TextStyle& style) {
    return ShapedText::Of("…", FontOf(style).Role(), {}, false, false);
}

// Distance in ems from the previous line's baseline to this line's.
float StepTo(const TextLines::Line& line, const TextStyle& style) {
    // The Arabic minimum can only raise the height. A line height of 1.2 with a LineSpacing of 10
    // and a scale of 0.5 gives (1.2 + 0.1) * 0.5 = 0.65 ems.
    const float height = std::max(FontOf(style).LineHeight(), line.Joined ? ArabicHeight : 0.0f);
    return (height + style.LineSpacing * 0.01f) * line.Scale;
}

// Height in ems from the top of the first line's letters to the bottom of the last line's.
float HeightOf(const std::vector<TextLines::Line>& lines, std::size_t count, const TextStyle& style) {
    const Font& font = FontOf(style);
    // A single line needs room only for its capitals, which lets short labels grow larger; several
    // lines count the full ascent. Needs at least one line, which Break provides even for an empty
    // text.
    float height = (count == 1 ? font.CapHeight() : font.Ascent()) * lines[0].Scale + Descenders;
    for (std::size_t line = 1; line < count; ++line) height += StepTo(lines[line], style);
    return height;
}

// The longest line that fits into the rectangle, in ems.
float RoomAt(float size, const TextStyle& style, Vec2 rectangle) {
    // A width of 100 at size 20 gives 5.0005 ems, or 4.9405 with automatic sizing. The lower limit
    // keeps the result above zero, because Break takes a width of zero as no limit.
    return std::max((rectangle.x + Slack) / size - (style.AutoSize ? StrokeRoom : 0.0f), 0.01f);
}

void BreakAt(float size, const ShapedText& text, const TextStyle& style, Vec2 rectangle) {
    breaker.Break(text, style, style.Wrap && rectangle.x > 0 ? RoomAt(size, style, rectangle) : 0);
}

bool Fits(const ShapedText& text, const TextStyle& style, Vec2 rectangle, float size) {
    // Without wrapping, the breaks don't depend on the size, so the lines already in the breaker
    // are used again. The caller must therefore have broken this text before.
    if (style.Wrap) BreakAt(size, text, style, rectangle);
    return !breaker.Torn() && breaker.Widest() <= RoomAt(size, style, rectangle)
           && HeightOf(breaker.All(), breaker.All().size(), style) * size <= rectangle.y + Slack;
}
} // namespace

// The edition is compared too, so a change in GlyphStore forces a new layout even when all
// arguments are equal.
void TextLayout::Build(std::string_view newText, const TextStyle& newStyle, Vec2 newRectangle) {
    const std::uint32_t newEdition = GlyphStore::Edition();
    if (text && edition == newEdition && source == newText && rectangle == newRectangle && style == newStyle) return;
    source = newText;
    style = newStyle;
    rectangle = newRectangle;
    edition = newEdition;
    text = Shape(source, style);
    size = ChooseSize();
    // Must follow ChooseSize, as it evens out the lines already broken at that size, and come
    // before CutToFit, because it breaks the text anew and would undo any cuts.
    if (style.Wrap && style.Align == TextAlign::Center) breaker.Balance(*text, style, RoomAt(size, style, rectangle));
    PlaceLines(CutToFit());
}

const std::string& TextLayout::Shown() const { return text ? text->Shown : source; }

float TextLayout::ChooseSize() {
    // Breaks the text again at the chosen size, since the search may have left the lines of
    // another size that it tried last.
    const auto finish = [&](float chosen) {
        BreakAt(chosen, *text, style, rectangle);
        return chosen;
    };
    if (!style.AutoSize) return finish(std::max(style.Size, Smallest));
    // If MinSize is greater than MaxSize, both limits become MaxSize.
    const float most = std::max(style.MaxSize, Smallest), least = Clamp(style.MinSize, Smallest, most);
    finish(most);
    if (Fits(*text, style, rectangle, most)) return most;
    // Step small is known not to fit; step large fits or lies just beyond the smallest size. From
    // 36 down to 8 there are 112 steps, so large starts at 113, which means 7.75. If nothing fits,
    // it stays there and the final max raises it to 8.
    int small = 0, large = static_cast<int>((most - least) / SizeStep) + 1; // steps down from the largest size
    while (large - small > 1) {
        const int middle = (small + large) / 2;
        (Fits(*text, style, rectangle, most - static_cast<float>(middle) * SizeStep) ? large : small) = middle;
    }
    return finish(std::max(least, most - static_cast<float>(large) * SizeStep));
}

// Cuts off what does not fit. Returns the number of lines to draw.
int TextLayout::CutToFit() {
    // A reference, because Shorten must change the lines that PlaceLines reads afterwards.
    std::vector<TextLines::Line>& all = breaker.All();
    std::size_t count = all.size();
    truncated = false;
    if (style.Overflow == TextOverflow::Overflow) return static_cast<int>(count);
    while (count > 1 && HeightOf(all, count, style) * size > rectangle.y + Slack) --count;
    const float width = RoomAt(size, style, rectangle);
    for (std::size_t line = 0; line < count; ++line) {
        // When lines below were dropped, the last remaining line is shortened even if it is narrow
        // enough, so that the ellipsis shows that text is missing.
        const bool last = line + 1 == count && count < all.size();
        if (all[line].Width <= width && !last) continue;
        truncated = true;
        // Truncate passes zero, which PlaceLine takes as a line without an ellipsis.
        const float dots = style.Overflow == TextOverflow::Ellipsis ? Ellipsis(style)->Clusters[0].Advance : 0.0f;
        TextLines::Shorten(*text, style, all[line], width, dots);
    }
    return static_cast<int>(count);
}

void TextLayout::PlaceLines(int count) {
    const Font& font = FontOf(style);
    const std::vector<TextLines::Line>& all = breaker.All();
    glyphs.clear();
    lines.clear();
    // Line -1 marks a cluster as not drawn. PlaceLine fills in the others, and the caret code
    // relies on the mark.
    places.assign(text->Count(), {0, 0, -1});
    // Place the lines with the first baseline at zero, then move all of them to the anchor.
    float baseline = 0;
    Vec2 low(rectangle.x, 0), high(0.0f);
    // The lines of a left-aligned Arabic text share their right edge, where reading starts.
    const bool alignsRight = style.RightToLeft && style.Align == TextAlign::Left;
    float widest = 0;
    for (int index = 0; alignsRight && index < count; ++index) widest = std::max(widest, all[index].Width * size);
    for (int index = 0; index < count; ++index) {
        const TextLines::Line& line = all[index];
        if (index > 0) baseline -= StepTo(line, style) * size;
        const float width = line.Width * size;
        const float share = style.Align == TextAlign::Left ? 0.0f : style.Align == TextAlign::Center ? 0.5f : 1.0f;
        const float left = alignsRight ? widest - width : (rectangle.x - width) * share;
        const float tall = size * line.Scale;
        // The line must be in the list before PlaceLine runs, because Strike reads its first byte.
        // Clusters[line.End] exists even for the last line, thanks to the end marker.
        lines.push_back({text->Clusters[line.First].First, text->Clusters[line.End].First, baseline, left, width,
                         baseline + font.Ascent() * tall, baseline - font.Descent() * tall});
        low = glm::min(low, Vec2(left, lines.back().Bottom));
        high = glm::max(high, Vec2(left + width, lines.back().Top));
        PlaceLine(index, left, baseline);
    }
    bounds = Rect::FromCorners(low, high);
    Vec2 inkLow(1e9f), inkHigh(-1e9f);
    for (const LaidGlyph& glyph : glyphs) {
        inkLow = glm::min(inkLow, glyph.Ink.Min());
        inkHigh = glm::max(inkHigh, glyph.Ink.Max());
    }
    // Without glyphs the ink corners would keep their extreme starting values, so the line bounds
    // stand in.
    ink = glyphs.empty() ? bounds : Rect::FromCorners(inkLow, inkHigh);

    float up = 0;
    const float middle = rectangle.y * 0.5f;
    switch (style.Anchor) {
    case TextAnchor::Top:
        up = rectangle.y - lines[0].Top;
        break;
    case TextAnchor::Bottom:
        up = -bounds.Y;
        break;
    case TextAnchor::Middle:
        up = middle - bounds.Center().y;
        break;
    case TextAnchor::Geometry:
        up = middle - ink.Center().y;
        break;
    case TextAnchor::Capline:
        // Here baseline is that of the last line. With capitals of 14 units and a last baseline at
        // -24, the middle is -5; in a height of 100 everything moves up by 55, which leaves 31
        // units above the capitals and 31 below the baseline.
        up = middle - (font.CapHeight() * size * all[0].Scale + baseline) * 0.5f;
        break;
    }
    // Everything with a height moves by the same amount. The places need no change, as they hold
    // only horizontal positions and line numbers.
    bounds.Y += up;
    ink.Y += up;
    for (LaidLine& line : lines) {
        line.Baseline += up;
        line.Top += up;
        line.Bottom += up;
    }
    for (LaidGlyph& glyph : glyphs) {
        glyph.Baseline += up;
        glyph.Quad.Y += up;
        glyph.Ink.Y += up;
    }
}

void TextLayout::PlaceLine(int index, float left, float baseline) {
    const TextLines::Line& line = breaker.All()[index];
    const bool cut = line.Dots > 0;
    // The ellipsis takes one extra entry after the line's clusters, so it is put in visual order
    // together with them.
    const int count = line.End - line.First + (cut ? 1 : 0);
    sequence.resize(count);
    if (text->LeftToRight) {
        for (int place = 0; place < count; ++place) sequence[place] = place;
    } else {
        const UBiDiLevel paragraph = style.RightToLeft ? 1 : 0;
        levels.resize(count);
        int last = -1;
        for (int place = 0; place < line.End - line.First; ++place) {
            levels[place] = text->Clusters[line.First + place].Level;
            if (!text->Clusters[line.First + place].Space) last = place;
        }
        // Trailing spaces take the paragraph's direction, so they stand at the line's reading end
        // rather than between words.
        for (int place = last + 1; place < count; ++place) levels[place] = paragraph;
        // The ellipsis stands where the text was cut.
        if (cut && last >= 0) levels[count - 1] = levels[last];
        // Fills sequence with the reading index for each place from the left: levels 0, 1, 1 give
        // 0, 2, 1.
        ubidi_reorderVisual(levels.data(), count, sequence.data());
        // Trailing spaces that end up on the left must not push the letters away.
        for (int place = 0; place < count && !cut && sequence[place] > last; ++place)
            left -= TextLines::Advance(*text, style, text->Clusters[line.First + sequence[place]]) * size;
    }
    float pen = left, strikeFrom = 0;
    bool struck = false;
    for (const std::int32_t place : sequence) {
        const int cluster = line.First + place;
        if (cut && place == count - 1) {
            const auto ellipsis = Ellipsis(style);
            // The ellipsis gets the byte offset of the first cluster that was cut off.
            AddGlyphs(*ellipsis, 0, {pen, baseline}, index, text->Clusters[line.End].First);
            pen += line.Dots * size;
            continue;
        }
        const Cluster& part = text->Clusters[cluster];
        const float advance = TextLines::Advance(*text, style, part) * size;
        places[cluster] = {pen, advance, index};
        // A digit 0.4 ems wide in a DigitWidth of 0.6 moves right by 0.1 ems, half of the spare
        // width. Only the glyph moves; the place keeps the full advance.
        const float centred = part.Digit && style.DigitWidth > 0
                                  ? (style.DigitWidth - part.Advance) * 0.5f * text->SpanOf(part).Scale * size
                                  : 0;
        AddGlyphs(*text, cluster, {pen + centred, baseline}, index, part.First);
        const bool strike = text->SpanOf(part).Struck;
        // Struck neighbours share one bar, which ends at the first cluster that is not struck. The
        // ellipsis skips this check, so an open bar runs on across it.
        if (strike && !struck) strikeFrom = pen;
        if (!strike && struck) Strike(strikeFrom, pen, baseline, index);
        struck = strike;
        pen += advance;
    }
    // Closes a bar that is still open at the line's right end.
    if (struck) Strike(strikeFrom, pen, baseline, index);
}

// The span comes from the given text, because the ellipsis is a text of its own, while the size is
// this layout's.
void TextLayout::AddGlyphs(const ShapedText& from, int cluster, Vec2 origin, int line, int character) {
    const TextSpan& span = from.SpanOf(from.Clusters[cluster]);
    const float em = size * span.Scale;
    for (int index = from.Clusters[cluster].Glyphs; index < from.Clusters[cluster + 1].Glyphs; ++index) {
        const ShapedGlyph& glyph = from.Glyphs[index];
        GlyphStore::Want(glyph.Picture);
        const GlyphPicture& picture = Glyphs::Get(glyph.Picture);
        const Rect letter = GlyphStore::Ink(glyph.Picture);
        const Vec2 pen = origin + glyph.Offset * em;
        LaidGlyph& laid = glyphs.emplace_back();
        laid.Picture = glyph.Picture;
        laid.Quad = Rect::FromCorners(pen + picture.Offset * em, pen + (picture.Offset + picture.Size) * em);
        laid.Ink = Rect::FromCorners(pen + letter.Min() * em, pen + letter.Max() * em);
        laid.Baseline = origin.y;
        laid.Size = em;
        laid.Line = line;
        laid.Character = character;
        laid.Tint = span.Tint;
        laid.Slanted = span.Slanted;
    }
}

void TextLayout::Strike(float left, float right, float baseline, int line) {
    const float length = (right - left) / size;
    // Bars come in quarter ems, up to 16 ems, and are stretched to the exact length. A length of
    // 2.6 ems gives 10 quarters stretched by 1.04; 20 ems gives 64 quarters stretched by 1.25.
    // Only the width is stretched, so the thickness stays the same.
    const int quarters = std::clamp(RoundToInt(length * 4), 1, 64);
    const float stretch = length * 4 / static_cast<float>(quarters);
    LaidGlyph& bar = glyphs.emplace_back();
    bar.Picture = GlyphStore::Bar(quarters);
    const GlyphPicture& picture = Glyphs::Get(bar.Picture);
    const Rect shape = GlyphStore::Ink(bar.Picture);
    bar.Quad = {left + picture.Offset.x * size * stretch, baseline + picture.Offset.y * size,
                picture.Size.x * size * stretch, picture.Size.y * size};
    bar.Ink = {left, baseline + shape.Y * size, right - left, shape.Height * size};
    bar.Baseline = baseline;
    bar.Size = size;
    bar.Line = line;
    bar.Character = lines[line].First;
}

// Overwrites the lines in the shared breaker. Build isn't disturbed, since it has copied what it
// needs by the time it returns.
Vec2 TextLayout::Preferred(std::string_view text, const TextStyle& style, float wrapWidth) {
    const auto shaped = Shape(text, style);
    if (shaped->Count() == 0) return Vec2(0.0f);
    const float size = style.AutoSize ? style.MaxSize : style.Size;
    // A wrapWidth of zero stays zero here and so turns wrapping off.
    breaker.Break(*shaped, style, wrapWidth / size);
    const Font& font = FontOf(style);
    // Zero marks the first line, which counts its ascent and descent; later lines add their
    // baseline step.
    float height = 0;
    for (const TextLines::Line& line : breaker.All())
        height += height == 0 ? (font.Ascent() + font.Descent()) * line.Scale : StepTo(line, style);
    return Vec2(breaker.Widest(), height) * size;
}
