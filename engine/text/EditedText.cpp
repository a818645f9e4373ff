#include "engine/text/EditedText.h"

#include <algorithm>
#include <memory>
#include <unicode/ubidi.h>
#include <unicode/ubrk.h>
#include <unicode/uchar.h>
#include <unicode/utext.h>
#include <unicode/utf8.h>

namespace {
constexpr int MostCharacters = 4096; // limit for fields without one of their own: a clipboard may hold a huge text

// Finds where the characters or words of a text begin and end.
class Breaks {
public:
    Breaks(UBreakIteratorType kind, std::string_view text) : breaks(Shared(kind)) {
        UErrorCode status = U_ZERO_ERROR;
        utext_openUTF8(&source, text.data(), static_cast<std::int64_t>(text.size()), &status);
        ubrk_setUText(breaks, &source, &status);
    }
    ~Breaks() { utext_close(&source); }
    Breaks(const Breaks&) = delete;
    Breaks& operator=(const Breaks&) = delete;

    int After(int position) { return ubrk_following(breaks, position); }
    int Before(int position) { return ubrk_preceding(breaks, position); }
    bool IsAt(int position) { return ubrk_isBoundary(breaks, position) != 0; }

    // Calls visit(first, end, isWord) for each character or word.
    template <class Visitor> void Each(Visitor&& visit) {
        int first = ubrk_first(breaks);
        for (int end = ubrk_next(breaks); end != UBRK_DONE; first = end, end = ubrk_next(breaks))
            visit(first, end, ubrk_getRuleStatus(breaks) >= UBRK_WORD_NONE_LIMIT);
    }

private:
    static UBreakIterator* Shared(UBreakIteratorType kind) {
        struct Close {
            void operator()(UBreakIterator* iterator) const { ubrk_close(iterator); }
        };
        static std::unique_ptr<UBreakIterator, Close> made[2]; // the iterators are kept, because opening one is slow
        auto& found = made[kind == UBRK_WORD];
        UErrorCode status = U_ZERO_ERROR;
        if (!found) found.reset(ubrk_open(kind, "", nullptr, 0, &status));
        return found.get();
    }

    UText source = UTEXT_INITIALIZER;
    UBreakIterator* breaks;
};

// Calls visit(codePoint) for each valid code point, until it returns false.
template <class Visitor> void EachCodePoint(std::string_view text, Visitor&& visit) {
    const auto length = static_cast<std::int32_t>(std::min<std::size_t>(text.size(), 1 << 30));
    for (std::int32_t at = 0; at < length;) {
        UChar32 code;
        U8_NEXT(text.data(), at, length, code);
        if (code >= 0 && !visit(static_cast<char32_t>(code))) return;
    }
}

void Append(std::string& text, char32_t code) {
    char bytes[U8_MAX_LENGTH];
    std::int32_t length = 0;
    UBool failed = false;
    U8_APPEND(bytes, length, U8_MAX_LENGTH, static_cast<UChar32>(code), failed);
    if (!failed) text.append(bytes, static_cast<std::size_t>(length));
}

// Line breaks count as control characters, because there is only one line.
bool IsControl(char32_t code) { return u_isISOControl(static_cast<UChar32>(code)) || code == 0x2028 || code == 0x2029; }

bool Fits(std::string_view text, int limit) {
    // Try the fast count first: a text never has more characters than code points.
    const auto points = std::count_if(text.begin(), text.end(), [](char byte) { return !U8_IS_TRAIL(byte); });
    return points <= limit || EditedText::CountCharacters(text) <= limit;
}
} // namespace

int EditedText::CountCharacters(std::string_view text) {
    int count = 0;
    Breaks(UBRK_CHARACTER, text).Each([&count](int, int, bool) { ++count; });
    return count;
}

void EditedText::SetText(std::string_view value, int limit) {
    text.clear();
    caret = anchor = 0;
    Insert(value, limit);
}

void EditedText::Place(int position, bool selecting) {
    const int size = static_cast<int>(text.size());
    caret = std::clamp(position, 0, size);
    if (caret > 0 && caret < size)
        if (Breaks breaks(UBRK_CHARACTER, text); !breaks.IsAt(caret)) caret = breaks.After(caret);
    if (!selecting) anchor = caret;
}

void EditedText::Select(int from, int to) {
    Place(from);
    Place(to, true);
}

void EditedText::SelectWord(int position) {
    Breaks(UBRK_WORD, text)
        .Each([&, place = std::min(position, static_cast<int>(text.size()) - 1)](int first, int end, bool) {
            if (first <= place && place < end) {
                anchor = first;
                caret = end;
            }
        });
}

int EditedText::After(int position, Step step) const {
    const int size = static_cast<int>(text.size());
    if (step == Step::Line || position >= size) return size;
    if (step == Step::Character) return Breaks(UBRK_CHARACTER, text).After(position);
    int found = size;
    Breaks(UBRK_WORD, text).Each([&](int, int end, bool isWord) {
        if (isWord && end > position) found = std::min(found, end);
    });
    return found;
}

int EditedText::Before(int position, Step step) const {
    if (step == Step::Line || position <= 0) return 0;
    if (step == Step::Character) return Breaks(UBRK_CHARACTER, text).Before(position);
    int found = 0;
    Breaks(UBRK_WORD, text).Each([&](int first, int, bool isWord) {
        if (isWord && first < position) found = first;
    });
    return found;
}

void EditedText::Insert(std::string_view added, int limit, const Filter& filter) {
    const EditedText before = *this;
    bool any = false;
    if (HasSelection()) Erase(caret);
    if (limit <= 0) limit = MostCharacters;
    EachCodePoint(added, [&](char32_t code) {
        if (IsControl(code)) return true;
        if (filter) code = filter(text, caret, code);
        if (code == 0 || IsControl(code)) return true;
        std::string longer = text.substr(0, static_cast<std::size_t>(caret));
        Append(longer, code);
        const int next = static_cast<int>(longer.size());
        longer += std::string_view(text).substr(static_cast<std::size_t>(caret));
        // Stop at the first character without room. An accent that follows it would end up on the wrong letter.
        if (!Fits(longer, limit)) return false;
        text = std::move(longer);
        caret = anchor = next;
        any = true;
        return true;
    });
    if (any)
        Place(caret); // an inserted accent joins the letter before it, and the caret must not stand inside a letter
    else
        *this = before; // every character was refused, so the selection stays
}

void EditedText::Erase(int upTo) {
    const int first = HasSelection() ? First() : std::min(caret, upTo);
    const int end = HasSelection() ? End() : std::max(caret, upTo);
    text.erase(static_cast<std::size_t>(first), static_cast<std::size_t>(end - first));
    Place(first);
}

bool EditedText::IsRightToLeft(bool otherwise) const {
    bool found = false, answer = otherwise;
    EachCodePoint(text, [&](char32_t code) {
        const UCharDirection direction = u_charDirection(static_cast<UChar32>(code));
        found = direction == U_LEFT_TO_RIGHT || direction == U_RIGHT_TO_LEFT || direction == U_RIGHT_TO_LEFT_ARABIC;
        if (found) answer = direction != U_LEFT_TO_RIGHT;
        return !found;
    });
    return answer;
}
