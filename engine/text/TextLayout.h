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

enum class TextAlign { Left, Center, Right }; // as written: Left stays left in Arabic
enum class TextAnchor {
    Top,
    Middle, // of the lines
    Bottom,
    Geometry, // the middle of the drawn glyphs
    Capline,  // the middle of the capitals
};
enum class TextOverflow { Overflow, Ellipsis, Truncate };

struct TextStyle {
    Ref<Font> Face; // none takes the body's
    float Size = 36;
    bool AutoSize = false; // the largest size between the two bounds that fits
    float MinSize = 8, MaxSize = 36;
    float CharacterSpacing = 0, WordSpacing = 0, LineSpacing = 0; // hundredths of an em
    TextAlign Align = TextAlign::Left;
    TextAnchor Anchor = TextAnchor::Top;
    TextOverflow Overflow = TextOverflow::Overflow;
    bool Wrap = false;
    bool Markup = false;      // obeys <b>, <i>, <s>, <color=#RRGGBB>, <alpha=#AA>, <size=50%>, <br>
    bool RightToLeft = false; // the direction of the paragraph; single words find theirs by themselves
    std::string Language;     // "ja": picks the face for letters that languages write differently
    float DigitWidth = 0;     // ems for every digit, so that running numbers stand still; 0 takes the font's own

    bool operator==(const TextStyle&) const = default;
};

// A glyph's distance field, shared by all sizes. Filled off the main thread when it was not baked.
struct GlyphPicture {
    int Width = 0, Height = 0;              // with a margin for strokes and shadows
    std::span<const std::uint8_t> Distance; // rows from the bottom; empty until it is ready
    Vec2 Offset{0.0f};                      // ems from the pen to its lower left corner
    Vec2 Size{0.0f};                        // ems
    bool Ready = false;
};

namespace Glyphs {
const GlyphPicture& Get(std::uint32_t picture);
// Changes when pictures became ready: whoever drew without them draws again.
std::uint32_t Version();
// Blocks until nothing waits, for captures and tests.
void Finish();
} // namespace Glyphs

// One glyph as it is drawn, in layout units from the lower left corner of the rectangle.
struct LaidGlyph {
    std::uint32_t Picture = 0;
    Rect Quad; // where the whole picture goes, margin included
    Rect Ink;  // the letter alone
    float Baseline = 0, Size = 0;
    int Line = 0;
    int Character = 0; // first byte in the shown text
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

    const std::vector<LaidGlyph>& Glyphs() const { return glyphs; } // of each line from left to right
    const std::vector<LaidLine>& Lines() const { return lines; }
    const std::string& Shown() const;   // without markup
    float Size() const { return size; } // the chosen size
    bool Truncated() const { return truncated; }
    Rect TextBounds() const { return bounds; } // of lines and advances
    Rect InkBounds() const { return ink; }     // of the drawn letters

    // What a text needs on one line, or wrapped to a width.
    static Vec2 Preferred(std::string_view text, const TextStyle& style, float wrapWidth = 0);

    // For input fields; positions are bytes of the shown text between user-perceived characters.
    Vec2 CaretAt(int position) const; // foot of the caret
    int PositionAt(Vec2 point) const; // the nearest one
    std::vector<Rect> Selection(int first, int end) const;
    // The position so many characters further on, or back.
    int Move(int position, int characters) const;

private:
    // Where a cluster of the shaped text lies.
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
    // Where one begins to read a character.
    Place EdgeAt(int position) const;

    // What it was built from: the same again costs nothing.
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
