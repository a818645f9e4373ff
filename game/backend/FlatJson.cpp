/*
 * Turns a text map into a one-level JSON object and back. Reading is a single forward pass: Reader
 * keeps a position in the text, Next() takes one key and value from there, and each helper leaves
 * the position where the following one goes on. When no further key and value can be found, the
 * pass ends and the entries read so far are returned.
 */
#include "game/backend/FlatJson.h"

#include "engine/base/Unicode.h"
#include "game/backend/JsonEscapes.h"

#include <optional>

namespace {
class Reader {
public:
    explicit Reader(std::string_view json) : text(json) {}

    TextMap Read() {
        std::vector<TextMap::Entry> entries;
        // Without a brace, `at` becomes npos, which AtEnd() treats as the end, so the map stays
        // empty.
        at = text.find('{');
        if (at != std::string_view::npos) ++at;
        while (std::optional<TextMap::Entry> entry = Next()) entries.push_back(std::move(*entry));
        return TextMap(std::move(entries));
    }

private:
    std::optional<TextMap::Entry> Next() {
        // Commas count as blanks here, so doubled or trailing ones do no harm.
        SkipBlanks(true);
        if (AtEnd() || text[at] == '}') return std::nullopt;
        std::optional<std::string> key = String();
        if (!key) return std::nullopt;
        at = text.find(':', at);
        if (AtEnd()) return std::nullopt;
        ++at;
        SkipBlanks(false);
        if (AtEnd()) return std::nullopt;
        // String() can't return none here, since `at` is already on the opening quote.
        return TextMap::Entry(std::move(*key), text[at] == '"' ? *String() : Raw());
    }

    bool AtEnd() const { return at >= text.size(); }

    void SkipBlanks(bool commasToo) {
        while (!AtEnd()) {
            std::size_t next = at;
            const char32_t point = Unicode::Next(text, next);
            if (!Unicode::IsWhiteSpace(point) && !(commasToo && point == ',')) return;
            at = next;
        }
    }

    std::optional<std::string> String() {
        at = text.find_first_of("\"}", at);
        // A brace before the next quote ends the object, so no key is taken from the text behind
        // it.
        if (AtEnd() || text[at] == '}') return std::nullopt;
        ++at;
        UnescapedText value;
        for (; !AtEnd() && text[at] != '"'; ++at) {
            if (text[at] != '\\' || at + 1 == text.size())
                value.Add(text[at]);
            else
                Escape(value);
        }
        if (!AtEnd()) ++at;
        return value.Take();
    }

    // Reads an escape sequence and stops on its last character.
    void Escape(UnescapedText& value) {
        const char letter = text[++at];
        if (letter == 'n')
            value.Add('\n');
        else if (letter == 'r')
            value.Add('\r');
        else if (letter == 't')
            value.Add('\t');
        else if (letter != 'u')
            value.Add(letter);
        else if (at + 4 < text.size()) {
            value.AddUnit(text, at + 1);
            std::size_t next = at + 1;
            // Skips four whole characters rather than four bytes, so that `at` can't stop inside a
            // multibyte character when the digits are malformed.
            for (int skipped = 0; skipped < 4 && next < text.size(); ++skipped) Unicode::Next(text, next);
            at = next - 1;
        }
    }

    // Returns the JSON text of a number, a word, or a whole object or array.
    std::string Raw() {
        const std::size_t from = at;
        for (int depth = 0; !AtEnd(); ++at) {
            const char letter = text[at];
            if (letter == '{' || letter == '[') ++depth;
            // This check comes before the decrement so that a nested value keeps its own closing
            // bracket. In `[1,2],` the inner comma is at depth 1 and is passed over; the scan
            // stops at the last comma and yields `[1,2]`.
            if (depth == 0 && (letter == ',' || letter == '}' || letter == ']')) break;
            if (letter == '}' || letter == ']') --depth;
        }
        return std::string(Unicode::Trim(text.substr(from, at - from)));
    }

    std::string_view text;
    std::size_t at = 0;
};
} // namespace

std::string FlatJson::Escape(std::string_view text) { return JsonEscapes::Write(text); }

std::string FlatJson::Write(const TextMap& map) {
    std::string json = "{";
    for (const auto& [key, value] : map) {
        if (json.size() > 1) json += ',';
        json += '"' + Escape(key) + "\":\"" + Escape(value) + '"';
    }
    return json + '}';
}

TextMap FlatJson::Read(std::string_view json) {
    // The repaired copy is a temporary that lives until the inner call returns, as long as the
    // reader needs its view of it.
    if (!Unicode::IsValid(json)) return Read(std::string_view(Unicode::Repaired(json)));
    return Reader(json).Read();
}
