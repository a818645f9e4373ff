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

enum class TextAlign { Left, Center, Right }; // of the text as a whole; not mirrored in Arabic
enum class TextAnchor {
    Top,
    Middle, // the middle of all lines together
    Bottom,
    Geometry, // the middle of the drawn glyphs
    Capline,  // the middle of the capitals
};
enum class TextOverflow { Overflow, Ellipsis, Truncate };

struct TextStyle {
    Ref<Font> Face; // null uses the Body font
    float Size = 36;
    bool AutoSize = false; // uses the largest size from MinSize to MaxSize that fits
    float MinSize = 8, MaxSize = 36;
    float CharacterSpacing = 0, WordSpacing = 0, LineSpacing = 0; // hundredths of an em
    TextAlign Align = TextAlign::Left;
    TextAnchor Anchor = TextAnchor::Top;
    TextOverflow Overflow = TextOverflow::Overflow;
    bool Wrap = false;
    bool Markup = false;      // understands <b>, <i>, <s>, <color=#RRGGBB>, <alpha=#AA>, <size=50%>, <br>
    bool RightToLeft = false; // direction of the paragraph; single words find their own
    std::string Language;     // such as "ja": selects the font for letters that languages write differently
    float DigitWidth = 0;     // ems for every digit, so that changing numbers don't jitter; 0 uses the font's widths

    bool operator==(const TextStyle&) const = default;
};

// A glyph's distance field, shared by all font sizes. Painted on another thread if it was not made at build time.
struct GlyphPicture {
    int Width = 0, Height = 0;              // includes a margin for outlines and shadows
    std::span<const std::uint8_t> Distance; // rows from the bottom; empty until it is ready
    Vec2 Offset{0.0f};                      // ems from the pen to its lower left corner
    Vec2 Size{0.0f};                        // ems
    bool Ready = false;
};

namespace Glyphs {
const GlyphPicture& Get(std::uint32_t picture);
// Changes when pictures became ready, so that texts drawn without them can be redrawn.
std::uint32_t Version();
// Blocks until all requested pictures are ready, for captures and tests.
void Finish();
} // namespace Glyphs

// One drawn glyph, in layout units from the lower left corner of the text's rectangle.
struct LaidGlyph {
    std::uint32_t Picture = 0;
    Rect Quad; // the whole picture, margin included
    Rect Ink;  // the letter alone
    float Baseline = 0, Size = 0;
    int Line = 0;
    int Character = 0; // byte offset in the shown text
    Color Tint;        // white unless markup says otherwise
    bool Slanted = false;
};

struct LaidLine {
    int First = 0, End = 0; // bytes of the shown text
    float Baseline = 0, Left = 0, Width = 0, Top = 0, Bottom = 0;
};

// A text broken into lines and glyphs for a rectangle.
class TextLayout {
public:
    void Build(std::string_view text, const TextStyle& style, Vec2 rectangle);

    const std::vector<LaidGlyph>& Glyphs() const { return glyphs; } // line by line, from left to right
    const std::vector<LaidLine>& Lines() const { return lines; }
    const std::string& Shown() const;   // without markup
    float Size() const { return size; } // the font size in use
    bool Truncated() const { return truncated; }
    Rect TextBounds() const { return bounds; } // by line heights and letter widths
    Rect InkBounds() const { return ink; }     // bounds of the drawn letters

    // The size that a text needs on one line, or wrapped to a width.
    static Vec2 Preferred(std::string_view text, const TextStyle& style, float wrapWidth = 0);

    // For input fields. Positions are byte offsets in the shown text, between characters as readers see them.
    Vec2 CaretAt(int position) const; // lower end of the caret
    int PositionAt(Vec2 point) const; // the position nearest to a point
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
