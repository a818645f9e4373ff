/*
 * Reads, checks, cuts and converts UTF-8 text, with ICU supplying the character data. Most
 * functions walk the text by code point through Next or Points and build results with Append, so
 * ill-formed bytes turn into U+FFFD instead of stopping them. Normalizing and case mapping go
 * through two helpers that collect ICU's output in a string and throw when ICU reports an error.
 * Functions that return a string_view point into the caller's text, which must outlive the result.
 */
#include "engine/base/Unicode.h"

#include <algorithm>
#include <stdexcept>

#include <unicode/brkiter.h>
#include <unicode/bytestream.h>
#include <unicode/casemap.h>
#include <unicode/normalizer2.h>
#include <unicode/uchar.h>
#include <unicode/utext.h>
#include <unicode/utf16.h>
#include <unicode/utf8.h>

namespace {
// ICU fails only when its data is missing or memory runs out.
void Check(UErrorCode status) {
    // Warnings pass, as U_FAILURE is true for errors only.
    if (U_FAILURE(status)) throw std::runtime_error(u_errorName(status));
}

using Normalizer = const icu::Normalizer2*(UErrorCode&);

// ICU owns the normalizer, so it is not deleted here. Its status is checked before use because a
// failed lookup returns null. The text's size is only a capacity hint; the result may be longer.
std::string Normalized(std::string_view text, Normalizer& form) {
    UErrorCode status = U_ZERO_ERROR;
    std::string normal;
    icu::StringByteSink<std::string> sink(&normal, static_cast<int>(text.size()));
    const icu::Normalizer2* normalizer = form(status);
    Check(status);
    normalizer->normalizeUTF8(0, {text.data(), static_cast<int>(text.size())}, sink, nullptr, status);
    Check(status);
    return normal;
}

using CaseMapping = void(const char*, std::uint32_t, icu::StringPiece, icu::ByteSink&, icu::Edits*, UErrorCode&);

std::string Cased(std::string_view text, const char* language, CaseMapping& map) {
    UErrorCode status = U_ZERO_ERROR;
    std::string cased;
    icu::StringByteSink<std::string> sink(&cased, static_cast<int>(text.size()));
    map(language, 0, {text.data(), static_cast<int>(text.size())}, sink, nullptr, status);
    Check(status);
    return cased;
}

const icu::Normalizer2* Decomposition(UErrorCode& status) { return icu::Normalizer2::getNFDInstance(status); }
const icu::Normalizer2* Composition(UErrorCode& status) { return icu::Normalizer2::getNFCInstance(status); }
const icu::Normalizer2* Compatibility(UErrorCode& status) { return icu::Normalizer2::getNFKCInstance(status); }
} // namespace

// Needs place < text.size(). Moves place past the code point or ill-formed sequence read, by at
// least one byte, so loops that call it come to an end.
char32_t Unicode::Next(std::string_view text, std::size_t& place) {
    UChar32 point = 0;
    U8_NEXT_OR_FFFD(text.data(), place, text.size(), point);
    return static_cast<char32_t>(point);
}

void Unicode::Append(std::string& text, char32_t point) {
    // U8_APPEND_UNSAFE checks nothing, so surrogates and values above 0x10FFFF must be replaced
    // beforehand.
    const bool known = point <= 0x10FFFF && !U_IS_SURROGATE(point);
    char bytes[U8_MAX_LENGTH];
    int length = 0;
    U8_APPEND_UNSAFE(bytes, length, known ? point : 0xFFFD);
    text.append(bytes, static_cast<std::size_t>(length));
}

bool Unicode::IsValid(std::string_view text) {
    for (std::size_t place = 0; place < text.size();) {
        // ASCII bytes are complete characters and need no decoding.
        if (static_cast<unsigned char>(text[place]) < 0x80) {
            ++place;
            continue;
        }
        UChar32 point = 0;
        U8_NEXT(text.data(), place, text.size(), point);
        // U8_NEXT reports an ill-formed sequence as a negative value, unlike a real U+FFFD in the
        // text, which is valid.
        if (point < 0) return false;
    }
    return true;
}

std::string Unicode::Repaired(std::string_view text) {
    std::string repaired;
    repaired.reserve(text.size());
    for (const char32_t point : Points(text)) Append(repaired, point);
    return repaired;
}

char16_t Unicode::Units::Iterator::operator*() const {
    const char32_t point = *points;
    if (point <= 0xFFFF) return static_cast<char16_t>(point);
    // U+1F600 gives 0xD83D first, then 0xDE00 once inPair is set.
    return inPair ? U16_TRAIL(point) : U16_LEAD(point);
}

int Unicode::UnitCount(std::string_view text) {
    int count = 0;
    for (const char32_t point : Points(text)) count += point > 0xFFFF ? 2 : 1;
    return count;
}

// Never splits a surrogate pair: with "a" followed by U+1F600 and a count of 2, the count drops to
// 1, then to -1, and only "a" is returned. A count of zero or less gives an empty view.
std::string_view Unicode::FirstUnits(std::string_view text, int count) {
    std::size_t place = 0;
    while (place < text.size()) {
        const std::size_t before = place;
        count -= Next(text, place) > 0xFFFF ? 2 : 1;
        if (count < 0) return text.substr(0, before);
    }
    return text;
}

// Splits text into what a reader sees as single characters: "e" followed by the combining accent
// U+0301 is one entry.
std::vector<std::string_view> Unicode::Characters(std::string_view text) {
    UErrorCode status = U_ZERO_ERROR;
    const std::unique_ptr<icu::BreakIterator> breaks(
        icu::BreakIterator::createCharacterInstance(icu::Locale::getRoot(), status));
    Check(status);
    UText walked = UTEXT_INITIALIZER;
    utext_openUTF8(&walked, text.data(), static_cast<std::int64_t>(text.size()), &status);
    breaks->setText(&walked, status);
    // The iterator keeps its own shallow clone, so this UText can be closed, and is closed before
    // Check may throw. The text's bytes are still shared.
    utext_close(&walked);
    Check(status);

    std::vector<std::string_view> characters;
    // Boundaries are byte offsets, because the iterator walks UTF-8. Empty text has no second
    // boundary and gives an empty list.
    for (int from = breaks->first(), to = breaks->next(); to != icu::BreakIterator::DONE;
         from = to, to = breaks->next())
        characters.push_back(text.substr(static_cast<std::size_t>(from), static_cast<std::size_t>(to - from)));
    return characters;
}

bool Unicode::IsLetter(char32_t point) { return u_isalpha(static_cast<UChar32>(point)); }
// True for decimal digits of every script, not just 0 to 9.
bool Unicode::IsDigit(char32_t point) { return u_isdigit(static_cast<UChar32>(point)); }
bool Unicode::IsWhiteSpace(char32_t point) { return u_isUWhiteSpace(static_cast<UChar32>(point)); }
bool Unicode::IsControl(char32_t point) { return u_charType(static_cast<UChar32>(point)) == U_CONTROL_CHAR; }
bool Unicode::IsNonSpacingMark(char32_t point) { return u_charType(static_cast<UChar32>(point)) == U_NON_SPACING_MARK; }

// Remembers where the first visible code point starts and the last one ends: " a b " gives 1 and
// 4, so "a b". Text of white space alone leaves from at the size and to at 0, which gives an empty
// view.
std::string_view Unicode::Trim(std::string_view text) {
    std::size_t from = text.size(), to = 0;
    for (std::size_t place = 0; place < text.size();) {
        const std::size_t before = place;
        if (IsWhiteSpace(Next(text, place))) continue;
        from = std::min(from, before);
        to = place;
    }
    return from < to ? text.substr(from, to - from) : std::string_view();
}

std::string Unicode::Nfc(std::string_view text) { return Normalized(text, Composition); }
std::string Unicode::Nfd(std::string_view text) { return Normalized(text, Decomposition); }
std::string Unicode::Nfkc(std::string_view text) { return Normalized(text, Compatibility); }

// Decomposing splits U+00E9 into "e" and U+0301, and the mark is dropped. The final Nfc joins
// again what else was split, such as Korean syllables.
std::string Unicode::WithoutDiacritics(std::string_view text) {
    const std::string decomposed = Nfd(text);
    std::string bare;
    for (const char32_t point : Points(decomposed))
        // Keep the marks of other scripts, which are part of their letters.
        if (point < 0x300 || point > 0x36F) Append(bare, point);
    return Nfc(bare);
}

// The language matters: in Turkish, "i" becomes a dotted capital. The length may change too, as
// the German sharp s becomes "SS".
std::string Unicode::ToUpper(std::string_view text, const char* language) {
    return Cased(text, language, icu::CaseMap::utf8ToUpper);
}
std::string Unicode::ToLower(std::string_view text, const char* language) {
    return Cased(text, language, icu::CaseMap::utf8ToLower);
}

// Folds one code point to one, so the German sharp s does not equal "ss", nor does a composed
// letter equal its decomposed form.
bool Unicode::EqualsIgnoringCase(std::string_view one, std::string_view other) {
    const auto folded = [](char32_t point) { return u_foldCase(static_cast<UChar32>(point), U_FOLD_CASE_DEFAULT); };
    std::size_t here = 0, there = 0;
    while (here < one.size() && there < other.size())
        if (folded(Next(one, here)) != folded(Next(other, there))) return false;
    // Both must be used up, or a mere prefix would count as equal.
    return here == one.size() && there == other.size();
}
