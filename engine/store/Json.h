#pragma once

#include "engine/base/Result.h"

#include <concepts>
#include <cstdint>
#include <string>
#include <string_view>
#include <utility>
#include <variant>
#include <vector>

enum class JsonLayout { Compact, Indented };

// Any JSON value, for data whose structure is not known in advance. For known structures, Record.h is shorter.
//     const Result<JsonValue> reply = Json::Parse(body);
//     if (reply) Join((*reply)["room"]["code"].Text(), (*reply)["seats"].Int(8));
class JsonValue {
public:
    using List = std::vector<JsonValue>;
    using Member = std::pair<std::string, JsonValue>;
    using Object = std::vector<Member>; // the members of an object, in the order of the JSON text

    JsonValue() = default; // a JSON null
    // Accepts only bool: a pointer would convert to it.
    template <std::same_as<bool> Flag> JsonValue(Flag flag) : value(flag) {}
    template <std::integral T>
        requires(!std::same_as<T, bool>)
    JsonValue(T number) : value(static_cast<std::int64_t>(number)) {}
    JsonValue(float number) : value(number) {}
    JsonValue(double number) : value(number) {}
    JsonValue(const char* text) : value(std::string(text)) {}
    JsonValue(std::string_view text) : value(std::string(text)) {}
    JsonValue(std::string text) : value(std::move(text)) {}
    JsonValue(List items) : value(std::move(items)) {}
    JsonValue(Object members) : value(std::move(members)) {}

    bool IsNull() const { return Is<std::monostate>(); }
    bool IsBool() const { return Is<bool>(); }
    bool IsWhole() const { return Is<std::int64_t>(); }
    bool IsNumber() const { return IsWhole() || Is<float>() || Is<double>(); }
    bool IsText() const { return Is<std::string>(); }
    bool IsList() const { return Is<List>(); }
    bool IsObject() const { return Is<Object>(); }

    // Read the value as a bool, number or text. Each returns the fallback when the value has another type. Whole
    // numbers are rounded and clamped.
    bool Bool(bool fallback = false) const;
    int Int(int fallback = 0) const;
    std::int64_t Long(std::int64_t fallback = 0) const;
    double Number(double fallback = 0) const;
    std::string Text(std::string_view fallback = {}) const;
    const List& Items() const;     // the items of a list; empty for other values
    const Object& Members() const; // the members of an object; empty for other values

    const JsonValue* Find(std::string_view key) const;
    // A member or item. Returns a null value when it is missing, so that lookups can be chained.
    const JsonValue& operator[](std::string_view key) const;
    const JsonValue& operator[](std::size_t index) const;

    // Set or remove a member. Both turn the value into an object. An existing key keeps its position.
    void Set(std::string_view key, JsonValue member);
    void Remove(std::string_view key);

private:
    friend class JsonText;
    template <class T> bool Is() const { return std::holds_alternative<T>(value); }
    std::variant<std::monostate, bool, std::int64_t, float, double, std::string, List, Object> value;
};

namespace Json {
// JSON texts from outside are refused beyond these limits. The game's own data stays far below.
constexpr std::size_t MaxDepth = 64;
constexpr std::size_t MaxLength = 8 << 20; // longest JSON text in bytes

Result<JsonValue> Parse(std::string_view text);
std::string Write(const JsonValue& value, JsonLayout layout = JsonLayout::Compact);
} // namespace Json
