/*
 * Escapes text for JSON strings and rebuilds text from the escapes of such strings. Write works
 * byte by byte and leaves UTF-8 sequences as they are. UnescapedText collects pieces in order and
 * holds back the first half of a surrogate pair until the next call shows whether its second half
 * follows, so Take must come last to flush a half that is still waiting.
 */
#include "game/backend/JsonEscapes.h"

#include "engine/base/Unicode.h"

#include <charconv>
#include <fmt/format.h>

std::string JsonEscapes::Write(std::string_view text) {
    std::string escaped;
    escaped.reserve(text.size());
    for (const char letter : text) {
        switch (letter) {
        case '"':
            escaped += "\\\"";
            break;
        case '\\':
            escaped += "\\\\";
            break;
        case '\t':
            escaped += "\\t";
            break;
        case '\n':
            escaped += "\\n";
            break;
        case '\r':
            escaped += "\\r";
            break;
        default:
            // The cast matters where char is signed: UTF-8 bytes from 0x80 up would be negative
            // and be escaped as control characters.
            if (static_cast<unsigned char>(letter) < ' ')
                fmt::format_to(std::back_inserter(escaped), "\\u{:04x}", static_cast<int>(letter));
            else
                escaped += letter;
        }
    }
    return escaped;
}

void UnescapedText::Flush() {
    // Replaces the first half of a surrogate pair whose second half is missing.
    if (firstHalf) Unicode::Append(text, 0xFFFD);
    firstHalf = 0;
}

void UnescapedText::Add(std::string_view piece) {
    Flush();
    text += piece;
}

bool UnescapedText::AddUnit(std::string_view from, std::size_t place) {
    if (place + 4 > from.size()) return false;
    unsigned int unit = 0;
    const char* end = from.data() + place + 4;
    // Parsing stops at the first character that is not a digit, so "12G4" fails the check against
    // end. A failure leaves the text and a waiting first half untouched.
    if (const auto [read, error] = std::from_chars(from.data() + place, end, unit, 16);
        error != std::errc() || read != end)
        return false;
    const bool isFirstHalf = unit >= 0xD800 && unit < 0xDC00, isSecondHalf = unit >= 0xDC00 && unit < 0xE000;
    if (firstHalf && isSecondHalf) {
        // Each half carries ten bits: D83D and DE00 give 0x10000 + 0xF400 + 0x200 = 0x1F600.
        Unicode::Append(text, 0x10000 + ((firstHalf - 0xD800u) << 10) + (unit - 0xDC00));
        firstHalf = 0;
        return true;
    }
    Flush();
    if (isFirstHalf)
        firstHalf = static_cast<char16_t>(unit);
    else
        Unicode::Append(text, isSecondHalf ? 0xFFFD : unit);
    return true;
}

std::string UnescapedText::Take() {
    Flush();
    return std::move(text);
}
