/*
 * Turns a UTF-8 text into positioned glyphs, grouped in clusters in reading order. Shape runs a
 * fixed chain: the text becomes a table with one entry per code point, which is given character
 * starts, line breaks, direction levels, scripts and fonts, and is then cut into runs for
 * HarfBuzz. Each step reads what earlier ones left in the members, so the order matters: the font
 * search needs scripts and character starts. Indices into the table count code points, while
 * clusters hold byte offsets.
 */
#include "engine/text/TextShaper.h"

#include "engine/text/GlyphStore.h"

#include <hb.h>
#include <unicode/ubidi.h>
#include <unicode/ubrk.h>
#include <unicode/uchar.h>
#include <unicode/unorm2.h>
#include <unicode/uscript.h>
#include <unicode/utf8.h>

namespace {
constexpr int NoFace = -1, Invisible = -2;
constexpr int MostParts = 3, MostArabicParts = 5; // most glyphs for one letter with its accents

// CR and LF each count as a line end here. The pair still breaks only once, because its LF does
// not begin a character.
bool EndsLine(char32_t code) {
    return (code >= 0x0A && code <= 0x0D) || code == 0x85 || code == 0x2028 || code == 0x2029;
}

bool IsHidden(char32_t code) {
    return code < 0x20 || (code >= 0x7F && code < 0xA0)
           || u_hasBinaryProperty(code, UCHAR_DEFAULT_IGNORABLE_CODE_POINT);
}

// Japanese words mix scripts. They count as one family, so that one font draws the whole word.
int Family(int script) { return script == USCRIPT_HIRAGANA || script == USCRIPT_KATAKANA ? USCRIPT_HAN : script; }

bool Joins(int script) { return script == USCRIPT_ARABIC || script == USCRIPT_SYRIAC || script == USCRIPT_NKO; }

UBreakIterator* Open(UBreakIteratorType kind, const char* way) {
    UErrorCode error = U_ZERO_ERROR;
    return ubrk_open(kind, way, nullptr, 0, &error);
}
} // namespace

TextShaper::TextShaper()
    : directions(ubidi_open()),
      characters(Open(UBRK_CHARACTER, "")),
      // Keeps Japanese phrases, Chinese words and Korean words whole at line ends; other languages are not affected.
      lines(Open(UBRK_LINE, "ja@lw=phrase")),
      buffer(hb_buffer_create()) {}

TextShaper::~TextShaper() {
    hb_buffer_destroy(buffer);
    ubrk_close(lines);
    ubrk_close(characters);
    ubidi_close(directions);
}

// Returns the index after the stretch that starts at first. That letter is taken without a test,
// so loops that continue from the result always advance. With the letters e, loose accent, b and a
// test for !Begins, End(0, 3) gives 2.
int TextShaper::End(int first, int end, auto same) const {
    int next = first + 1;
    while (next < end && same(letters[next])) ++next;
    return next;
}

// The text needs at least one span, because the last loop reads Spans[0] even when the text is
// empty.
void TextShaper::Shape(ShapedText& text, FontRole role, std::string_view language, bool rightToLeft) {
    text.Glyphs.clear();
    text.Clusters.clear();
    Read(text.Shown);
    FindBreaks();
    FindDirections(rightToLeft);
    FindScripts();
    FindFaces(role, language);
    const int count = static_cast<int>(letters.size());
    for (int first = 0, end = 0; first < count; first = end) {
        const Letter& letter = letters[first];
        end = End(first, count, [&](const Letter& next) {
            return next.Face == letter.Face && next.Level == letter.Level && next.Script == letter.Script;
        });
        ShapeRun(text, first, end, language);
    }
    // A closing cluster marks the end of the text, so the glyphs of cluster i reach up to the
    // Glyphs of cluster i + 1. It also carries the forced break when the text ends with a line
    // end.
    Cluster& last = text.Clusters.emplace_back();
    last.First = static_cast<int>(text.Shown.size());
    last.Glyphs = static_cast<int>(text.Glyphs.size());
    last.MustBreak = count > 0 && EndsLine(letters.back().Code);
    int span = 0;
    text.Characters.clear();
    for (const Letter& letter : letters)
        if (letter.Begins) text.Characters.push_back(letter.Byte);
    text.Characters.push_back(last.First);
    text.LeftToRight = !rightToLeft;
    for (int index = 0; index <= text.Count(); ++index) {
        Cluster& cluster = text.Clusters[index];
        text.LeftToRight = text.LeftToRight && cluster.Level == 0;
        while (span + 1 < static_cast<int>(text.Spans.size()) && text.Spans[span + 1].First <= cluster.First) ++span;
        cluster.Span = static_cast<std::uint16_t>(span);
        if (!text.Spans[span].Bold || index == text.Count()) continue;
        for (int glyph = cluster.Glyphs; glyph < text.Clusters[index + 1].Glyphs; ++glyph)
            text.Glyphs[glyph].Picture = GlyphStore::Bold(text.Glyphs[glyph].Picture);
    }
}

// Code points above 0xFFFF take two UTF-16 units, so unit and letter positions drift apart. For
// U+1F600 followed by a, lettersOfUnits holds 0, 0, 1 and leads ICU's positions back to letters.
void TextShaper::Read(std::string_view text) {
    letters.clear();
    codes.clear();
    units.clear();
    lettersOfUnits.clear();
    const auto size = static_cast<std::int32_t>(text.size());
    for (std::int32_t place = 0; place < size;) {
        const std::int32_t byte = place;
        UChar32 code = 0;
        U8_NEXT(text.data(), place, size, code);
        if (code < 0) code = 0xFFFD;
        if (code == '\t') code = ' ';
        const int letter = static_cast<int>(letters.size());
        letters.push_back({.Code = static_cast<char32_t>(code), .Byte = byte});
        // Stored before the replacement below, so that fonts see the original and only the UTF-16
        // copy for ICU changes.
        codes.push_back(static_cast<char32_t>(code));
        // Direction overrides in a player's name must not reverse the words around it.
        if (code >= 0x202A && code <= 0x202E) code = 0x200B;
        char16_t pair[2];
        std::int32_t length = 0;
        U16_APPEND_UNSAFE(pair, length, code);
        units.append(pair, length);
        lettersOfUnits.insert(lettersOfUnits.end(), length, letter);
    }
}

// Boundaries come as UTF-16 positions. The start of a text is one too, so its first letter gets
// both flags; the end is left out, as no letter lies there. ICU keeps a pointer to units, not a
// copy, so units must not change meanwhile.
void TextShaper::FindBreaks() {
    if (letters.empty()) return;
    const auto mark = [&](UBreakIterator* iterator, auto set) {
        UErrorCode error = U_ZERO_ERROR;
        ubrk_setText(iterator, units.data(), static_cast<std::int32_t>(units.size()), &error);
        for (std::int32_t place = ubrk_first(iterator); place >= 0 && place < static_cast<std::int32_t>(units.size());
             place = ubrk_next(iterator))
            set(letters[lettersOfUnits[place]]);
    };
    mark(characters, [](Letter& letter) { letter.Begins = true; });
    mark(lines, [](Letter& letter) { letter.MayBreak = true; });
}

// Even levels run left to right, odd ones right to left. Hebrew, the first right-to-left script,
// starts at 0x590, so a simple text can keep level 0.
void TextShaper::FindDirections(bool rightToLeft) {
    const bool simple = std::all_of(codes.begin(), codes.end(), [](char32_t code) { return code < 0x590; });
    if (simple && !rightToLeft) return;
    UErrorCode error = U_ZERO_ERROR;
    ubidi_setPara(directions, units.data(), static_cast<std::int32_t>(units.size()), rightToLeft ? 1 : 0, nullptr,
                  &error);
    const UBiDiLevel* levels = ubidi_getLevels(directions, &error);
    if (U_FAILURE(error) || !levels) return;
    for (std::size_t unit = 0; unit < units.size(); ++unit) letters[lettersOfUnits[unit]].Level = levels[unit];
    const auto isDigit = [&](std::size_t letter) { return u_isdigit(static_cast<UChar32>(codes[letter])); };
    // A sign stays in front of its number, even between Arabic words: +50.
    for (std::size_t letter = 0; letter + 1 < letters.size(); ++letter) {
        // In right-to-left text the digits of +50 get level 2, but a neutral sign can get level 1
        // and land on the other side. Copying the digit's level keeps them together. 0x2212 is the
        // minus sign.
        const bool isSign = codes[letter] == '+' || codes[letter] == '-' || codes[letter] == 0x2212;
        if (isSign && isDigit(letter + 1)) letters[letter].Level = letters[letter + 1].Level;
    }
    // A percent sign stays behind its number: +4.5%.
    for (std::size_t letter = 1; letter < letters.size(); ++letter)
        if (codes[letter] == '%' && isDigit(letter - 1)) letters[letter].Level = letters[letter - 1].Level;
    // "1 / 3" gets the same direction as "1/3".
    const std::u32string_view all(codes.data(), codes.size());
    // With levels 2 1 1 1 2 the numbers would swap and read 3 / 1. The pattern spans five letters,
    // hence the limit of letter + 4.
    for (std::size_t letter = 0; letter + 4 < letters.size(); ++letter)
        if (all.substr(letter + 1, 3) == U" / " && isDigit(letter) && isDigit(letter + 4))
            for (std::size_t between = 1; between <= 3; ++between)
                letters[letter + between].Level = letters[letter].Level;
}

// Taking over the last real script keeps runs long: in "Ab, 1" all five letters count as Latin.
// The family does not carry over, so a comma may come from another font than the word before it.
void TextShaper::FindScripts() {
    const auto scriptOf = [](char32_t code) {
        if (code < 0x80)
            return static_cast<int>(u_isalpha(static_cast<UChar32>(code)) ? USCRIPT_LATIN : USCRIPT_COMMON);
        UErrorCode error = U_ZERO_ERROR;
        return static_cast<int>(uscript_getScript(static_cast<UChar32>(code), &error));
    };
    int last = USCRIPT_COMMON;
    for (Letter& letter : letters) {
        const int script = scriptOf(letter.Code);
        const bool mark = script == USCRIPT_INHERITED && &letter != letters.data();
        letter.Family = mark ? (&letter - 1)->Family : Family(script);
        if (script != USCRIPT_COMMON && script != USCRIPT_INHERITED) last = script;
        letter.Script = last;
    }
}

// If some font has all letters of a word, it draws the whole word.
void TextShaper::FindFaces(FontRole role, std::string_view language) {
    // Chinese and Japanese draw the same Han characters differently, so the text decides the font
    // order where the language does not. In an English text, a name with kana gets the Japanese
    // order, one with Han characters alone the Chinese.
    const bool kana = std::any_of(letters.begin(), letters.end(), [](const Letter& letter) {
        return letter.Script == USCRIPT_HIRAGANA || letter.Script == USCRIPT_KATAKANA;
    });
    const bool known = language.starts_with("ja") || language.starts_with("zh");
    // Korean names use the same old letter forms as Japanese.
    const bool likeJapanese = kana || language.starts_with("ko");
    order = FontLibrary::Current().Order(role, known ? language : likeJapanese ? "ja" : "zh");
    const int count = static_cast<int>(letters.size());
    for (int first = 0, end = 0; first < count; first = end) {
        const int family = letters[first].Family;
        // A word is a stretch of one family. Common characters stand alone with their marks, so a
        // rare symbol does not decide the font of the punctuation next to it.
        end = End(first, count, [&](const Letter& next) {
            return next.Family == family && (family != USCRIPT_COMMON || !next.Begins);
        });
        const int face = FaceFor(first, end);
        // If no font has the whole word, each character looks for its own, so one rare letter does
        // not turn the word into boxes.
        for (int part = first, partEnd = 0; part < end; part = partEnd) {
            partEnd = End(part, end, [](const Letter& next) { return !next.Begins; });
            const int own = face >= 0 ? face : FaceForPart(part, partEnd);
            for (int letter = part; letter < partEnd; ++letter) letters[letter].Face = own;
        }
    }
}

int TextShaper::FaceFor(int first, int end) const {
    for (const int face : order)
        if (Draws(face, first, end)) return face;
    return NoFace;
}

// If no font has a letter's accents, the letter is drawn without them.
int TextShaper::FaceForPart(int first, int end) const {
    while (first < end && IsHidden(letters[first].Code)) ++first;
    if (first == end) return Invisible;
    const int whole = FaceFor(first, end);
    return whole >= 0 ? whole : FaceFor(first, first + 1);
}

bool TextShaper::Draws(int face, int first, int end) const {
    Face& font = FontLibrary::Current().At(face);
    for (int letter = first; letter < end; ++letter) {
        const char32_t code = letters[letter].Code;
        if (font.GlyphFor(code) != 0 || IsHidden(code)) continue;
        // A plain space replaces spaces that the font lacks.
        if (u_isUWhiteSpace(static_cast<UChar32>(code)) && font.GlyphFor(' ') != 0) continue;
        if (letters[letter].Begins) return false;
        // The font may have the letter with its accent as a single character.
        UErrorCode error = U_ZERO_ERROR;
        const UNormalizer2* composer = unorm2_getNFCInstance(&error);
        const UChar32 composed = unorm2_composePair(composer, letters[letter - 1].Code, letters[letter].Code);
        // For e and U+0301 the font passes if it has U+00E9. A pair without a composed form gives
        // a negative value.
        if (composed < 0 || font.GlyphFor(composed) == 0) return false;
    }
    return true;
}

void TextShaper::ShapeRun(ShapedText& text, int first, int end, std::string_view language) {
    const Letter& start = letters[first];
    hb_font_t* font = start.Face >= 0 ? FontLibrary::Current().At(start.Face).Shaper() : nullptr;
    // Characters without a font still get clusters, so the caret and line breaks keep their
    // places: invisible ones have no width, others show a box.
    if (!font) {
        for (int letter = first, next = 0; letter < end; letter = next) {
            next = End(letter, end, [](const Letter& other) { return !other.Begins; });
            if (start.Face == Invisible)
                AddCluster(text, letter, next, {}, 0);
            else
                AddCluster(text, letter, next, {{{GlyphStore::MissingLetter(), Vec2(0.0f)}}},
                           GlyphStore::MissingAdvance);
        }
        return;
    }
    hb_buffer_reset(buffer);
    // HarfBuzz gets the whole text but shapes only the run, so Arabic letters at its edges join
    // according to their neighbours. Each glyph's cluster value is then an index into letters.
    hb_buffer_add_codepoints(buffer, reinterpret_cast<const hb_codepoint_t*>(codes.data()),
                             static_cast<int>(codes.size()), static_cast<unsigned>(first), end - first);
    hb_buffer_set_direction(buffer, start.Level % 2 ? HB_DIRECTION_RTL : HB_DIRECTION_LTR);
    hb_buffer_set_script(buffer,
                         hb_script_from_string(uscript_getShortName(static_cast<UScriptCode>(start.Script)), 4));
    hb_buffer_set_language(buffer, hb_language_from_string(language.data(), static_cast<int>(language.size())));
    // No ligatures: they leave no place for letter spacing and for the caret.
    const hb_feature_t separate[] = {{HB_TAG('l', 'i', 'g', 'a'), 0, 0, HB_FEATURE_GLOBAL_END},
                                     {HB_TAG('c', 'l', 'i', 'g'), 0, 0, HB_FEATURE_GLOBAL_END}};
    hb_shape(font, buffer, separate, Joins(start.Script) ? 0 : 2);

    unsigned count = 0;
    const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(buffer, &count);
    const hb_glyph_position_t* places = hb_buffer_get_glyph_positions(buffer, nullptr);
    const float unit = FontLibrary::Current().At(start.Face).Unit();
    const bool backward = start.Level % 2 != 0;
    // Glyphs are listed from left to right, clusters in reading order.
    const int total = static_cast<int>(count);
    // Each pass takes one visible character. done counts in reading order and at() maps it to the
    // glyph list: of 10 glyphs in a backward run, done 2 is glyph 7. Accents with their own
    // cluster value stay with their letter, because they do not begin a character.
    for (int done = 0; done < total;) {
        const auto at = [&](int glyph) { return backward ? total - 1 - glyph : glyph; };
        const int letter = static_cast<int>(infos[at(done)].cluster);
        int next = done + 1;
        while (next < total
               && (static_cast<int>(infos[at(next)].cluster) == letter || !letters[infos[at(next)].cluster].Begins))
            ++next;
        const int letterEnd = next < total ? static_cast<int>(infos[at(next)].cluster) : end;
        // Limit piled up accents: they would reach over the labels above.
        const int drawn = std::min(next - done, backward ? MostArabicParts : MostParts);
        // With total 10, done 2 and drawn 5, a backward run draws glyphs 3 to 7. The limit thus
        // drops the last accents in reading order.
        const int left = backward ? total - done - drawn : done;
        float pen = 0;
        glyphs.clear();
        for (int glyph = left; glyph < left + drawn; ++glyph) {
            if (infos[glyph].codepoint == 0) continue; // skip an accent that the font lacks
            const Vec2 offset(places[glyph].x_offset, places[glyph].y_offset);
            const std::uint32_t picture = GlyphStore::Find(start.Face, infos[glyph].codepoint);
            // A further glyph without an offset was not placed by the font, so PlaceMark centres
            // it and it takes no width. Backward runs list accents before their letter, and
            // PlaceMark needs the letter in glyphs[0].
            const bool loose = !glyphs.empty() && offset == Vec2(0.0f) && !backward;
            if (loose)
                glyphs.push_back({picture, PlaceMark(picture)});
            else if (picture != 0)
                glyphs.push_back({picture, Vec2(pen, 0) + offset * unit});
            if (!loose) pen += static_cast<float>(places[glyph].x_advance) * unit;
        }
        AddCluster(text, letter, letterEnd, glyphs, pen);
        done = next;
    }
}

// Places an accent that the font can't combine: centred above or below what is already drawn.
Vec2 TextShaper::PlaceMark(std::uint32_t picture) const {
    const Rect mark = GlyphStore::Ink(picture), letter = GlyphStore::Ink(glyphs[0].Picture);
    float top = 0, bottom = 0;
    for (const ShapedGlyph& glyph : glyphs) {
        top = std::max(top, glyph.Offset.y + GlyphStore::Ink(glyph.Picture).YMax());
        bottom = std::min(bottom, glyph.Offset.y + GlyphStore::Ink(glyph.Picture).Y);
    }
    constexpr float Gap = 0.03f; // gap between a letter and its accent in ems
    const float across = glyphs[0].Offset.x + letter.Center().x - mark.Center().x;
    // The accent is only moved outwards: with top 0.7 and its lower edge at 0.6 it rises by 0.7 +
    // 0.03 - 0.6 = 0.13, but with the edge at 0.8 it stays.
    if (mark.Center().y > 0.3f) return {across, std::max(0.0f, top + Gap - mark.Y)};
    return {across, std::min(0.0f, bottom - Gap - mark.YMax())};
}

// Glyphs is taken before appending, so clusters must be added in the order of their glyphs. Line
// ends keep a cluster but lose their width and glyphs.
void TextShaper::AddCluster(ShapedText& text, int first, int end, std::span<const ShapedGlyph> drawn, float advance) {
    const Letter& letter = letters[first];
    Cluster cluster;
    cluster.First = letter.Byte;
    cluster.Glyphs = static_cast<int>(text.Glyphs.size());
    cluster.Advance = EndsLine(letter.Code) ? 0 : advance;
    cluster.Level = letter.Level;
    cluster.Space = u_isUWhiteSpace(letter.Code);
    cluster.Digit = letter.Code >= '0' && letter.Code <= '9';
    cluster.Joined = Joins(letter.Script);
    // The break belongs to the first character after a line end. In "a\r\nb" that is b, as LF does
    // not begin a character; in "a\n\nb" both the second \n and b break.
    cluster.MustBreak = first > 0 && EndsLine(letters[first - 1].Code) && letter.Begins;
    cluster.MayBreak = letter.MayBreak;
    cluster.Letters = static_cast<std::uint8_t>(
        std::count_if(letters.begin() + first, letters.begin() + end, [](const Letter& part) { return part.Begins; }));
    if (!EndsLine(letter.Code)) text.Glyphs.insert(text.Glyphs.end(), drawn.begin(), drawn.end());
    text.Clusters.push_back(cluster);
}
