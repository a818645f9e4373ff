/*
 * Appends JSON to one growing string and takes care of commas, line breaks and indentation. A
 * caller opens a container, calls NextItem or NextMember before each value, puts the value, and
 * closes the container. PutValue does this for a whole JsonValue, calling itself through the
 * overloads for lists and objects.
 */
#include "engine/store/JsonText.h"

#include "engine/base/Unicode.h"

#include <cmath>
#include <fmt/format.h>

namespace {
// Writes a number with the fewest digits that read back as the same number.
template <class Number> void PutFraction(std::string& text, Number number) {
    if (!std::isfinite(number)) {
        text += "null"; // JSON can't express infinity and NaN
        return;
    }
    const std::size_t before = text.size();
    fmt::format_to(std::back_inserter(text), "{}", number);
    // Without this, 3.0 would be written as "3" and read back as a whole number. The search starts
    // at this number, since earlier text may contain these characters.
    if (text.find_first_of(".e", before) == std::string::npos) text += ".0";
}
} // namespace

void JsonText::NewLine() {
    if (layout == JsonLayout::Compact) return;
    text += '\n';
    text.append(depth * 4, ' ');
}

void JsonText::Open(char bracket) {
    text += bracket;
    ++depth;
    isFirst = true;
}

void JsonText::Close(char bracket) {
    --depth;
    // The depth is already lowered, so the bracket lines up with the line that opened it. An empty
    // container stays on one line, as "[]".
    if (!isFirst) NewLine();
    text += bracket;
    // The closed container was itself an item, so the next one around it needs a comma. That is
    // why one flag serves all levels.
    isFirst = false;
}

void JsonText::NextItem() {
    if (!isFirst) text += ',';
    isFirst = false;
    NewLine();
}

void JsonText::NextMember(std::string_view key) {
    NextItem();
    Put(key);
    text += layout == JsonLayout::Compact ? ":" : ": ";
}

void JsonText::Put(std::int64_t number) { fmt::format_to(std::back_inserter(text), "{}", number); }
void JsonText::Put(float number) { PutFraction(text, number); }
void JsonText::Put(double number) { PutFraction(text, number); }

void JsonText::Put(std::string_view words) {
    if (!Unicode::IsValid(words))
        return Put(std::string_view(Unicode::Repaired(words))); // repairs invalid UTF-8, which could not be read back
    text += '"';
    // Start of the run not copied yet. For a"b, the quote at 1 copies "a" and moves this to 2; the
    // "b" follows after the loop.
    std::size_t plainFrom = 0;
    for (std::size_t at = 0; at < words.size(); ++at) {
        const char letter = words[at];
        // The cast matters where char is signed: the bytes of non-ASCII letters would be negative
        // and look like control characters.
        if (static_cast<unsigned char>(letter) >= ' ' && letter != '"' && letter != '\\') continue;
        text += words.substr(plainFrom, at - plainFrom);
        plainFrom = at + 1;
        switch (letter) {
        case '\n':
            text += "\\n";
            break;
        case '\r':
            text += "\\r";
            break;
        case '\t':
            text += "\\t";
            break;
        case '"':
            text += "\\\"";
            break;
        case '\\':
            text += "\\\\";
            break;
        default:
            fmt::format_to(std::back_inserter(text), "\\u{:04x}", static_cast<int>(letter));
        }
    }
    text += words.substr(plainFrom);
    text += '"';
}

void JsonText::Put(const JsonValue::List& items) {
    Open('[');
    for (const JsonValue& item : items) {
        NextItem();
        PutValue(item);
    }
    Close(']');
}

void JsonText::Put(const JsonValue::Object& members) {
    Open('{');
    for (const auto& [key, member] : members) {
        NextMember(key);
        PutValue(member);
    }
    Close('}');
}

void JsonText::PutValue(const JsonValue& value) {
    std::visit([this](const auto& held) { Put(held); }, value.value);
}
