/*
 * Turns JSON texts into JsonValue trees, looks up and changes values in them, and has JsonText
 * write them. The nlohmann parser only reports events, so Builder keeps a stack of the lists and
 * objects still open and attaches each finished value to the one around it. The typed readers
 * answer a wrong type with a fallback or an empty container, and the index operators answer a
 * missing entry with one shared null value.
 */
#include "engine/store/Json.h"

#include "engine/base/Math.h"
#include "engine/store/JsonText.h"

#include <algorithm>
#include <fmt/format.h>
#include <limits>
#include <nlohmann/json.hpp>

namespace {
using Parser = nlohmann::json;

// Receives the parser's events one by one, and builds the value from them.
class Builder {
public:
    JsonValue Root;
    std::string Error;

    bool null() { return Add({}); }
    bool boolean(bool flag) { return Add(flag); }
    bool number_integer(Parser::number_integer_t number) { return Add(number); }
    // Whole numbers without a minus sign arrive here. 9223372036854775807 still fits and stays
    // whole; 9223372036854775808 becomes a double and may lose digits from there on.
    bool number_unsigned(Parser::number_unsigned_t number) {
        const bool fits = number <= static_cast<std::uint64_t>(std::numeric_limits<std::int64_t>::max());
        return Add(fits ? JsonValue(static_cast<std::int64_t>(number)) : JsonValue(static_cast<double>(number)));
    }
    bool number_float(Parser::number_float_t number, const std::string&) { return Add(number); }
    bool string(std::string& text) { return Add(std::move(text)); }
    bool binary(Parser::binary_t&) { return false; } // JSON texts contain no binary data

    bool start_object(std::size_t) { return Open(true); }
    bool start_array(std::size_t) { return Open(false); }
    bool key(std::string& name) {
        open.back().Key = std::move(name);
        return true;
    }
    bool end_object() { return Close(); }
    bool end_array() { return Close(); }

    bool parse_error(std::size_t place, const std::string&, const std::exception&) {
        Error = fmt::format("broken JSON at byte {}", place);
        return false;
    }

private:
    // A list or object whose end has not been reached. Each level holds its own key, so that the
    // keys of a nested object don't overwrite the one under which that object will be stored.
    struct Level {
        bool IsObject;
        std::string Key{}; // key of the object's next member
        JsonValue::List Items{};
        JsonValue::Object Members{};
    };

    // Puts a finished value into the innermost open container, or into Root if none is open.
    bool Add(JsonValue value) {
        if (open.empty())
            Root = std::move(value);
        else if (open.back().IsObject)
            open.back().Members.emplace_back(std::move(open.back().Key), std::move(value));
        else
            open.back().Items.push_back(std::move(value));
        return true;
    }
    bool Open(bool isObject) {
        // With 64 levels open, the next bracket is refused. This also bounds the recursion when a
        // parsed value is written or destroyed. Returning false stops the parser, so Error must be
        // set first.
        if (open.size() == Json::MaxDepth) {
            Error = fmt::format("JSON deeper than {} levels", Json::MaxDepth);
            return false;
        }
        open.push_back({isObject});
        return true;
    }
    bool Close() {
        // The level must leave the stack before Add runs, so that Add sees the parent. In
        // {"a":[1]}, the bracket ] pops the list, and Add then stores it in the object under "a".
        Level level = std::move(open.back());
        open.pop_back();
        return level.IsObject ? Add(std::move(level.Members)) : Add(std::move(level.Items));
    }

    std::vector<Level> open;
};

const JsonValue nothing;
} // namespace

bool JsonValue::Bool(bool fallback) const {
    const bool* flag = std::get_if<bool>(&value);
    return flag ? *flag : fallback;
}

int JsonValue::Int(int fallback) const { return IsNumber() ? RoundToInt(Number()) : fallback; }

// Whole numbers are returned directly, because a double is exact only up to 2^53. Others are
// rounded if they lie below 9.2e18, which keeps llrint within 64 bits; larger ones give the
// fallback.
std::int64_t JsonValue::Long(std::int64_t fallback) const {
    if (const auto* whole = std::get_if<std::int64_t>(&value)) return *whole;
    return IsNumber() && std::abs(Number()) < 9.2e18 ? std::llrint(Number()) : fallback;
}

double JsonValue::Number(double fallback) const {
    if (const auto* whole = std::get_if<std::int64_t>(&value)) return static_cast<double>(*whole);
    if (const auto* single = std::get_if<float>(&value)) return *single;
    const auto* number = std::get_if<double>(&value);
    return number ? *number : fallback;
}

std::string JsonValue::Text(std::string_view fallback) const {
    const auto* text = std::get_if<std::string>(&value);
    return text ? *text : std::string(fallback);
}

const JsonValue::List& JsonValue::Items() const {
    static const List none;
    const auto* items = std::get_if<List>(&value);
    return items ? *items : none;
}

const JsonValue::Object& JsonValue::Members() const {
    static const Object none;
    const auto* members = std::get_if<Object>(&value);
    return members ? *members : none;
}

// Works on any value, because Members is empty for one that is not an object. The pointer leads
// into the member vector, so adding or removing members can invalidate it.
const JsonValue* JsonValue::Find(std::string_view key) const {
    const Object& members = Members();
    const auto found =
        std::find_if(members.rbegin(), members.rend(), [&](const Member& member) { return member.first == key; });
    return found == members.rend() ? nullptr : &found->second; // if a key occurs more than once, the last member counts
}

const JsonValue& JsonValue::operator[](std::string_view key) const {
    const JsonValue* found = Find(key);
    return found ? *found : nothing;
}

const JsonValue& JsonValue::operator[](std::size_t index) const {
    return index < Items().size() ? Items()[index] : nothing;
}

void JsonValue::Set(std::string_view key, JsonValue member) {
    if (!IsObject()) value = Object();
    // The cast is allowed because this value itself is not const. Among duplicates, the one that
    // Find returns is changed, so a later lookup sees the new member.
    if (const JsonValue* found = Find(key))
        const_cast<JsonValue&>(*found) = std::move(member);
    else
        std::get<Object>(value).emplace_back(key, std::move(member));
}

void JsonValue::Remove(std::string_view key) {
    // Removes all duplicates of the key; otherwise an earlier one would show up in the next
    // lookup.
    if (IsObject()) std::erase_if(std::get<Object>(value), [&](const Member& member) { return member.first == key; });
}

Result<JsonValue> Json::Parse(std::string_view text) {
    if (text.size() > MaxLength) return Failure{fmt::format("JSON longer than {} bytes", MaxLength)};
    Builder builder;
    if (!Parser::sax_parse(text.begin(), text.end(), &builder)) return Failure{std::move(builder.Error)};
    return std::move(builder.Root);
}

std::string Json::Write(const JsonValue& value, JsonLayout layout) {
    JsonText text(layout);
    text.PutValue(value);
    return text.Take();
}
