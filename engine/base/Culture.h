#pragma once

#include "engine/base/Result.h"

#include <concepts>
#include <cstdint>
#include <initializer_list>
#include <span>
#include <string>
#include <string_view>
#include <variant>

// A value for a placeholder: a number, a text, or an object with a ToString function.
class FormatArgument {
public:
    FormatArgument() = default; // no value, shown as an empty text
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
    const std::string* Text() const; // the text to insert; null for a number

private:
    friend class Culture;
    std::variant<std::monostate, std::int64_t, float, double, std::string> value;
};

// Number formats and upper and lower case of a language.
//
// Number formats: "" shows the number as it is, "N0" groups the digits, "D2" shows at least two digits; others are
// "0.#", "0.00", "00" and "#,0". Surplus decimals are rounded, halves away from zero: 2.25 with "0.#" reads 2.3.
class Culture {
public:
    // The culture of a language code such as "pt-BR" or "tr". Unknown languages get the invariant culture.
    static const Culture& Of(std::string_view code);
    static const Culture& Invariant();

    const std::string& Code() const { return code; } // the language code; empty for the invariant culture

    // Formats a number; other values appear as text. An unknown format counts as "".
    std::string Show(const FormatArgument& value, std::string_view format = {}) const;
    // Fills in placeholders, as in "{0} of {1:N0}"; "{{" and "}}" stand for single braces. Fails on a placeholder that
    // is malformed, has an unknown format or no argument.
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
    int group = 3, farGroup = 3; // digits in the group next to the decimal point, and in the groups further left
};
