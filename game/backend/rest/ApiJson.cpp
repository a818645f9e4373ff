/*
 * Parses and writes JSON text, and reads members of parsed values with lenient conversions. Parse
 * checks length and encoding, then hands the text to Reader, which descends recursively: Value
 * picks a method by the next character, and Array and Object call Value again for their items.
 * They all move one shared position forward. Unreadable, thrown anywhere in the descent, ends the
 * parse, and Parse turns it into null. TextOf is the common conversion to text, for the accessors
 * as well as for writing numbers.
 */
#include "game/backend/rest/ApiJson.h"

#include "engine/base/Parse.h"
#include "engine/base/Unicode.h"
#include "game/backend/JsonEscapes.h"
#include "game/backend/LastOfEach.h"

#include <algorithm>
#include <cmath>
#include <fmt/format.h>
#include <limits>

namespace {
struct Unreadable {};

// Serves one parse only, since a throw leaves `at` and `depth` as they were. It holds a view, so
// the text must outlive it.
class Reader {
public:
    explicit Reader(std::string_view json) : text(json) {}

    JsonValue Value() {
        SkipBlanks();
        switch (Here()) {
        case '"':
            return String();
        case '{':
            return Nested([this] { return Object(); });
        case '[':
            return Nested([this] { return Array(); });
        default:
            if (Take("true")) return true;
            if (Take("false")) return false;
            if (Take("null")) return {};
            return Number();
        }
    }

private:
    char Here() const {
        if (at >= text.size()) throw Unreadable();
        return text[at];
    }
    bool Take(std::string_view word) {
        if (!text.substr(at).starts_with(word)) return false;
        at += word.size();
        return true;
    }
    void Require(std::string_view word) {
        if (!Take(word)) throw Unreadable();
    }
    void SkipBlanks() {
        while (at < text.size()) {
            std::size_t next = at;
            if (!Unicode::IsWhiteSpace(Unicode::Next(text, next))) return;
            at = next;
        }
    }

    // Skips the opening bracket and the blanks after it, so that `read` can test for an empty list
    // or object at once. The depth limit bounds the recursion; text nested deeper makes the whole
    // parse fail.
    template <class Read> JsonValue Nested(Read read) {
        if (depth == Json::MaxDepth) throw Unreadable();
        ++depth;
        ++at;
        SkipBlanks();
        JsonValue value = read();
        --depth;
        return value;
    }

    // Reads the comma or closing bracket after an item. Returns true if another item follows.
    bool Continues(char closing) {
        SkipBlanks();
        const char letter = Here();
        ++at;
        if (letter != ',' && letter != closing) throw Unreadable();
        return letter == ',';
    }

    JsonValue Array() {
        JsonValue::List items;
        if (Take("]")) return items;
        do items.push_back(Value());
        while (Continues(']'));
        return items;
    }

    JsonValue Object() {
        JsonValue::Object members;
        if (Take("}")) return members;
        do {
            SkipBlanks();
            // String demands a quote, so an unquoted key or a comma before the closing brace, as
            // in {"a":1,}, is refused.
            std::string key = String();
            SkipBlanks();
            Require(":");
            members.emplace_back(std::move(key), Value());
        } while (Continues('}'));
        // Runs once over the complete list, since a key can be repeated right up to the closing
        // brace.
        KeepLastOfEach(members);
        return members;
    }

    std::string String() {
        Require("\"");
        UnescapedText value;
        while (Here() != '"') {
            // Copies the run up to the next quote or backslash in one piece. For ab\n" it adds ab,
            // then Escape adds the line break, and the loop ends at the quote.
            const std::size_t plainEnd = text.find_first_of("\"\\", at);
            if (plainEnd == std::string_view::npos) throw Unreadable();
            if (plainEnd > at) value.Add(text.substr(at, plainEnd - at));
            at = plainEnd;
            if (Take("\\")) Escape(value);
        }
        ++at;
        return value.Take();
    }

    void Escape(UnescapedText& value) {
        static constexpr std::string_view letters = "bfnrt", meanings = "\b\f\n\r\t";
        const char letter = Here();
        ++at;
        if (letter == 'u') {
            if (!value.AddUnit(text, at)) throw Unreadable();
            at += 4;
        } else {
            const std::size_t known = letters.find(letter);
            // Both strings have the same order: n is at index 2, where `meanings` has the line
            // break. Other characters stand for themselves, which covers the escaped quote, slash
            // and backslash.
            value.Add(known == std::string_view::npos ? letter : meanings[known]);
        }
    }

    JsonValue Number() {
        const std::size_t end = std::min(text.find_first_not_of("0123456789-+.eE", at), text.size());
        const std::optional<double> number = Parse::Double(text.substr(at, end - at));
        if (!number) throw Unreadable();
        at = end;
        return *number;
    }

    std::string_view text;
    std::size_t at = 0;
    std::size_t depth = 0;
};

void Put(std::string& json, const JsonValue& value) {
    if (value.IsObject()) {
        json += '{';
        bool isFirst = true;
        for (const auto& [key, member] : value.Members()) {
            if (!std::exchange(isFirst, false)) json += ',';
            json += '"' + JsonEscapes::Write(key) + "\":";
            Put(json, member);
        }
        json += '}';
    } else if (value.IsList()) {
        json += '[';
        bool isFirst = true;
        for (const JsonValue& item : value.Items()) {
            if (!std::exchange(isFirst, false)) json += ',';
            Put(json, item);
        }
        json += ']';
    } else if (value.IsText()) {
        json += '"' + JsonEscapes::Write(value.Text()) + '"';
    } else if (value.IsBool()) {
        // TextOf would give "True" and "False", but JSON knows only the lower-case words.
        json += value.Bool() ? "true" : "false";
    } else if (value.IsNumber() && std::isfinite(value.Number())) {
        json += ApiJson::TextOf(value);
    } else {
        // Infinity and NaN also end here, because JSON can't express them.
        json += "null";
    }
}

// Object and Array return references, so the null they give must outlive the call.
const JsonValue nothing;
} // namespace

JsonValue ApiJson::Parse(std::string_view text) {
    if (text.size() > Json::MaxLength) return {};
    // The repaired text lives until the inner Parse returns, and its length is checked again
    // there, as it may differ.
    if (!Unicode::IsValid(text)) return Parse(std::string_view(Unicode::Repaired(text)));
    try {
        return Reader(text).Value();
    } catch (const Unreadable&) {
        return {};
    }
}

std::string ApiJson::Write(const JsonValue& value) {
    std::string json;
    Put(json, value);
    return json;
}

const JsonValue& ApiJson::Object(const JsonValue& holder, std::string_view key) {
    const JsonValue& entry = holder[key];
    return entry.IsObject() ? entry : nothing;
}

const JsonValue& ApiJson::Array(const JsonValue& holder, std::string_view key) {
    const JsonValue& entry = holder[key];
    return entry.IsList() ? entry : nothing;
}

std::span<const JsonValue> ApiJson::Rows(const JsonValue& holder, std::string_view key) {
    constexpr std::size_t Most = 400;
    const JsonValue::List& items = holder[key].Items();
    // first() needs a count within the span, hence the minimum: 500 items give 400, and 3 give 3.
    return std::span(items).first(std::min(items.size(), Most));
}

std::string ApiJson::TextOf(const JsonValue& value) {
    if (value.IsText()) return value.Text();
    if (value.IsBool()) return value.Bool() ? "True" : "False";
    if (value.IsWhole()) return fmt::format("{}", value.Long());
    if (value.IsNumber()) return fmt::format("{}", value.Number());
    return {};
}

// Only null and missing values give the fallback; a list or object gives empty text.
std::string ApiJson::String(const JsonValue& holder, std::string_view key, std::string_view fallback) {
    const JsonValue& entry = holder[key];
    return entry.IsNull() ? std::string(fallback) : TextOf(entry);
}

double ApiJson::Number(const JsonValue& holder, std::string_view key, double fallback) {
    const JsonValue& entry = holder[key];
    return entry.IsNumber() ? entry.Number() : Parse::Double(TextOf(entry)).value_or(fallback);
}

std::int64_t ApiJson::Long(const JsonValue& holder, std::string_view key) {
    const double number = Number(holder, key);
    // Casting a number outside the range of int64 is undefined, so such values give 0; 9.2e18 lies
    // just below 2^63. NaN fails the comparison too.
    return std::abs(number) < 9.2e18 ? static_cast<std::int64_t>(number) : 0;
}

int ApiJson::Int(const JsonValue& holder, std::string_view key, int fallback) {
    // Rounds to the nearest integer; 2.5 becomes 2, 3.5 becomes 4.
    const double number = std::nearbyint(Number(holder, key, fallback));
    // Written with a negation so that NaN, for which the comparison is false, ends here and is not
    // cast. Numbers out of range are held at the limits: 3e9 gives 2147483647.
    if (!(number > std::numeric_limits<int>::min())) return std::numeric_limits<int>::min();
    return number < std::numeric_limits<int>::max() ? static_cast<int>(number) : std::numeric_limits<int>::max();
}

bool ApiJson::Bool(const JsonValue& holder, std::string_view key, bool fallback) {
    const JsonValue& entry = holder[key];
    if (entry.IsNull()) return fallback;
    // Must come before TextOf, whose "True" would not match "true" below. Of the numbers, only 1
    // counts as true.
    if (entry.IsBool()) return entry.Bool();
    const std::string text = TextOf(entry);
    return text == "true" || text == "1";
}
