#pragma once

#include "engine/base/Color.h"
#include "engine/base/Math.h"
#include "engine/text/Font.h"

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

// The style that markup gives to a part of the text, from its first byte to the next span.
struct TextSpan {
    int First = 0;
    Color Tint;
    float Scale = 1;
    bool Bold = false, Slanted = false, Struck = false;
};

struct ShapedGlyph {
    std::uint32_t Picture = 0;
    Vec2 Offset{0.0f}; // the glyph's position, in ems from the left end of its cluster
};

// A unit that the font draws as one: a letter with its accents, or several joined letters. Its bytes and glyphs end
// where those of the next cluster begin.
struct Cluster {
    int First = 0, Glyphs = 0;
    float Advance = 0; // width in ems
    std::uint16_t Span = 0;
    std::uint8_t Letters = 1; // number of characters in the cluster, as readers count them
    std::uint8_t Level = 0;   // text direction: odd levels run from right to left
    bool Space = false;
    bool Digit = false;
    bool Joined = false;    // true for connected letters, such as Arabic, that must not be spaced
    bool MayBreak = false;  // true when a line may begin with this cluster
    bool MustBreak = false; // true when a line must begin with this cluster
};

// A text with its glyphs chosen, before its font size and line breaks are known.
struct ShapedText {
    std::string Shown;
    std::vector<TextSpan> Spans{1};
    std::vector<ShapedGlyph> Glyphs;
    std::vector<Cluster> Clusters; // the text's clusters in reading order, plus an end marker
    std::vector<int> Characters;   // byte offsets of the characters as readers see them, plus the end
    bool LeftToRight = true;       // true when the whole text runs from left to right

    int Count() const { return static_cast<int>(Clusters.size()) - 1; }
    const TextSpan& SpanOf(const Cluster& cluster) const { return Spans[cluster.Span]; }

    // Returns the glyphs of a text. Recent results are cached.
    static std::shared_ptr<const ShapedText> Of(std::string_view text, FontRole role, std::string_view language,
                                                bool rightToLeft, bool markup);
    static void ForgetAll();
};
