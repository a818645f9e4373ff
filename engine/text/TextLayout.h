#pragma once

#include "engine/base/Color.h"
#include "engine/base/Math.h"
#include "engine/text/Font.h"

#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

struct ShapedText;

enum class TextAlign { Left, Center, Right }; // alignment of the text as a whole; not mirrored in Arabic
enum class TextAnchor {
    Top,
    Middle, // places the middle of all lines together
    Bottom,
    Geometry, // places the middle of the drawn glyphs
    Capline,  // places the middle of the capitals
};
enum class TextOverflow { Overflow, Ellipsis, Truncate };

struct TextStyle {
    Ref<Font> Face; // the font; null uses the Body font
    float Size = 36;
    bool AutoSize = false; // true: uses the largest font size from MinSize to MaxSize that fits
    float MinSize = 8, MaxSize = 36;
    float CharacterSpacing = 0, WordSpacing = 0, LineSpacing = 0; // extra space, in hundredths of an em
    TextAlign Align = TextAlign::Left;
    TextAnchor Anchor = TextAnchor::Top;
    TextOverflow Overflow = TextOverflow::Overflow;
    bool Wrap = false;
    bool Markup = false; // true: the text may contain <b>, <i>, <s>, <color=#RRGGBB>, <alpha=#AA>, <size=50%>, <br>
    bool RightToLeft = false; // direction of the paragraph; single words find their own
    // Language code such as "ja": selects the font for letters that languages write differently.
    std::string Language;
    // Width in ems of every digit, so that changing numbers don't jitter; 0 uses the font's widths.
    float DigitWidth = 0;

    bool operator==(const TextStyle&) const = default;
};

// A glyph's distance field, shared by all font sizes. Painted on another thread if it was not made at build time.
struct GlyphPicture {
    int Width = 0, Height = 0;              // size in pixels, with a margin for outlines and shadows
    std::span<const std::uint8_t> Distance; // the distance field's rows from the bottom; empty until it is ready
    Vec2 Offset{0.0f};                      // ems from the pen to the picture's lower left corner
    Vec2 Size{0.0f};                        // size of the picture in ems
    bool Ready = false;
};

namespace Glyphs {
const GlyphPicture& Get(std::uint32_t picture);
// A number that changes when pictures became ready, so that texts drawn without them can be redrawn.
std::uint32_t Version();
// Blocks until all requested pictures are ready, for captures and tests.
void Finish();
} // namespace Glyphs

// One drawn glyph, in layout units from the lower left corner of the text's rectangle.
struct LaidGlyph {
    std::uint32_t Picture = 0;
    Rect Quad; // area of the glyph's whole picture, margin included
    Rect Ink;  // area of the letter alone
    float Baseline = 0, Size = 0;
    int Line = 0;
    int Character = 0; // the glyph's byte offset in the shown text
    Color Tint;        // the letter's colour; white unless markup says otherwise
    bool Slanted = false;
};

struct LaidLine {
    int First = 0, End = 0; // first byte of the line in the shown text, and the byte after its last
    float Baseline = 0, Left = 0, Width = 0, Top = 0, Bottom = 0;
};

// A text broken into lines and glyphs for a rectangle.
class TextLayout {
public:
    void Build(std::string_view text, const TextStyle& style, Vec2 rectangle);

    const std::vector<LaidGlyph>& Glyphs() const { return glyphs; } // drawn glyphs line by line, from left to right
    const std::vector<LaidLine>& Lines() const { return lines; }
    const std::string& Shown() const;   // the text without markup
    float Size() const { return size; } // the font size in use
    bool Truncated() const { return truncated; }
    Rect TextBounds() const { return bounds; } // bounds of the text by line heights and letter widths
    Rect InkBounds() const { return ink; }     // bounds of the drawn letters

    // The size that a text needs on one line, or wrapped to a width.
    static Vec2 Preferred(std::string_view text, const TextStyle& style, float wrapWidth = 0);

    // For input fields. Positions are byte offsets in the shown text, between characters as readers see them.
    Vec2 CaretAt(int position) const; // lower end of the caret at this position
    int PositionAt(Vec2 point) const; // the caret position nearest to a point
    std::vector<Rect> Selection(int first, int end) const;
    // The position this many characters further on; negative numbers go back.
    int Move(int position, int characters) const;

private:
    // Where a cluster of the shaped text is drawn.
    struct Place {
        float Left = 0, Width = 0;
        int Line = 0;
    };
    float ChooseSize();
    int CutToFit();
    void PlaceLines(int count);
    void PlaceLine(int index, float left, float baseline);
    void AddGlyphs(const ShapedText& from, int cluster, Vec2 origin, int line, int character);
    void Strike(float left, float right, float baseline, int line);
    // The side of a character where reading begins: its right one in right-to-left text.
    Place EdgeAt(int position) const;

    // Arguments of the last Build. Building with the same ones again does nothing.
    std::string source;
    TextStyle style;
    Vec2 rectangle{0.0f};
    std::uint32_t edition = 0;

    std::shared_ptr<const ShapedText> text;
    std::vector<LaidGlyph> glyphs;
    std::vector<LaidLine> lines;
    std::vector<Place> places;
    float size = 0;
    bool truncated = false;
    Rect bounds, ink;
};
