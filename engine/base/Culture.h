#pragma once

#include "engine/base/Result.h"

#include <concepts>
#include <cstdint>
#include <initializer_list>
#include <span>
#include <string>
#include <string_view>
#include <variant>

// What a placeholder shows: a number, a text, or a thing that has a ToString.
class FormatArgument {
public:
    FormatArgument() = default; // nothing: an empty text
    template <std::integral T>
        requires(!std::same_as<T, bool> && !std::same_as<T, char>)
    FormatArgument(T number) : value(static_cast<std::int64_t>(number)) {}
    template <std::same_as<bool> Flag> FormatArgument(Flag flag) : value(std::string(flag ? "True" : "False")) {}
    FormatArgument(float number) : value(number) {}
    FormatArgument(double number) : value(number) {}
    FormatArgument(const char* text) : value(std::string(text)) {}
    FormatArgument(std::string_view text) : value(std::string(text)) {}
    FormatArgument(std::string text) : value(std::move(text)) {}
    template <class T>
        requires requires(const T& thing) {
            { thing.ToString() } -> std::convertible_to<std::string>;
        }
    FormatArgument(const T& thing) : value(thing.ToString()) {}

    std::optional<double> Number() const;
    const std::string* Text() const; // none for a number

private:
    friend class Culture;
    std::variant<std::monostate, std::int64_t, float, double, std::string> value;
};

// How a language writes numbers and capitals.
//
// Number formats: "" as it is, "N0" grouped, "D2" at least two digits, "0.#", "0.00", "00", "#,0".
// What is cut off rounds halves away from zero: 2.25 with "0.#" reads 2.3.
class Culture {
public:
    // "pt-BR", "tr". A language that nobody knows gets the invariant culture.
    static const Culture& Of(std::string_view code);
    static const Culture& Invariant();

    const std::string& Code() const { return code; } // empty for the invariant one

    // A number in a format, anything else as it reads. An unknown format counts as "".
    std::string Show(const FormatArgument& value, std::string_view format = {}) const;
    // "{0} of {1:N0}": "{{" and "}}" stand for single braces. Fails on a placeholder that is
    // malformed, has an unknown format or no argument.
    Result<std::string> Format(std::string_view pattern, std::span<const FormatArgument> arguments) const;
    Result<std::string> Format(std::string_view pattern, std::initializer_list<FormatArgument> arguments) const {
        return Format(pattern, std::span(arguments.begin(), arguments.size()));
    }

    std::string ToUpper(std::string_view text) const;
    std::string ToLower(std::string_view text) const;

private:
    Culture() = default;
    explicit Culture(std::string known);
    Result<std::string> Try(const FormatArgument& value, std::string_view format) const;

    std::string code;
    std::string point = ".", separator = ",", minus = "-";
    int group = 3, farGroup = 3; // digits beside the point, and further left
};
