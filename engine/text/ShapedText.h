#pragma once

#include "engine/base/Color.h"
#include "engine/base/Math.h"
#include "engine/text/Font.h"

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

// How markup wants a part of the text, from its first byte to the next span.
struct TextSpan {
    int First = 0;
    Color Tint;
    float Scale = 1;
    bool Bold = false, Slanted = false, Struck = false;
};

struct ShapedGlyph {
    std::uint32_t Picture = 0;
    Vec2 Offset{0.0f}; // ems from the left end of its cluster
};

// What the font draws as one: a letter with its marks, or several letters that it joins.
// Its bytes and glyphs end where those of the next one begin.
struct Cluster {
    int First = 0, Glyphs = 0;
    float Advance = 0; // ems
    std::uint16_t Span = 0;
    std::uint8_t Letters = 1; // as a reader counts them
    std::uint8_t Level = 0;   // odd runs from right to left
    bool Space = false;
    bool Digit = false;
    bool Joined = false;    // letters that must not be spaced
    bool MayBreak = false;  // a line may begin here
    bool MustBreak = false; // a line begins here
};

// A text in the letters of its fonts, before anyone knows its size and where its lines end.
struct ShapedText {
    std::string Shown;
    std::vector<TextSpan> Spans{1};
    std::vector<ShapedGlyph> Glyphs;
    std::vector<Cluster> Clusters; // in reading order, and one behind the last
    std::vector<int> Characters;   // first bytes of what a reader counts as one, and the end
    bool LeftToRight = true;       // all of it

    int Count() const { return static_cast<int>(Clusters.size()) - 1; }
    const TextSpan& SpanOf(const Cluster& cluster) const { return Spans[cluster.Span]; }

    // Recent results are kept.
    static std::shared_ptr<const ShapedText> Of(std::string_view text, FontRole role, std::string_view language,
                                                bool rightToLeft, bool markup);
    static void ForgetAll();
};
