#pragma once

#include "engine/text/Faces.h"
#include "engine/text/ShapedText.h"

struct UBiDi;
struct UBreakIterator;
struct hb_buffer_t;

// Finds the fonts, directions, line breaks and glyphs of a text. Reuses its tools and its working memory.
class TextShaper {
public:
    TextShaper();
    ~TextShaper();
    TextShaper(const TextShaper&) = delete;
    TextShaper& operator=(const TextShaper&) = delete;

    // Fills in glyphs and clusters. The shown text and its spans must be there already.
    void Shape(ShapedText& text, FontRole role, std::string_view language, bool rightToLeft);

private:
    // Properties of one code point.
    struct Letter {
        char32_t Code = 0;
        int Byte = 0;
        int Script = 0; // the writing system; punctuation and digits take that of the letters before them
        int Family = 0; // groups letters that should share a font; punctuation stands alone
        int Face = 0;   // index of the font; -1 shows a box, -2 shows nothing
        std::uint8_t Level = 0;
        bool Begins = false; // true when the code point starts a new character as readers see it
        bool MayBreak = false;
    };

    void Read(std::string_view text);
    void FindBreaks();
    void FindDirections(bool rightToLeft);
    void FindScripts();
    void FindFaces(FontRole role, std::string_view language);
    int FaceFor(int first, int end) const;
    int FaceForPart(int first, int end) const;
    bool Draws(int face, int first, int end) const;
    void ShapeRun(ShapedText& text, int first, int end, std::string_view language);
    Vec2 PlaceMark(std::uint32_t picture) const;
    void AddCluster(ShapedText& text, int first, int end, std::span<const ShapedGlyph> glyphs, float advance);
    int End(int first, int end, auto same) const;

    std::vector<Letter> letters;
    std::vector<char32_t> codes;
    std::u16string units;
    std::vector<int> lettersOfUnits;
    std::span<const int> order;
    std::vector<ShapedGlyph> glyphs;

    UBiDi* directions = nullptr;
    UBreakIterator* characters = nullptr;
    UBreakIterator* lines = nullptr;
    hb_buffer_t* buffer = nullptr;
};
