/*
 * The public functions share one path: Bare strips what from_chars would reject, then Whole
 * demands that the number uses up the rest of the text. Double and Float add checks for values
 * that are not finite.
 */
#include "engine/base/Parse.h"

#include <charconv>
#include <cmath>

namespace {
// Removes surrounding blanks and a plus sign, which from_chars does not accept.
std::string_view Bare(std::string_view text) {
    constexpr std::string_view Blanks = " \t\n\v\f\r";
    const std::size_t first = text.find_first_not_of(Blanks);
    // Blank text becomes empty, which from_chars reports as an error.
    if (first == std::string_view::npos) return {};
    text = text.substr(first, text.find_last_not_of(Blanks) - first + 1);
    // The plus stays in "+-5" and in a lone "+", so that from_chars rejects them; without this
    // check "+-5" would parse as -5.
    return text.size() > 1 && text[0] == '+' && text[1] != '-' ? text.substr(1) : text;
}

template <class Number> std::optional<Number> Whole(std::string_view text) {
    const std::string_view bare = Bare(text);
    Number number{};
    const auto [end, error] = std::from_chars(bare.data(), bare.data() + bare.size(), number);
    // For "12px" from_chars succeeds but stops at the "p", so the end is compared too. Numbers too
    // large for the type set the error.
    if (error != std::errc() || end != bare.data() + bare.size()) return std::nullopt;
    return number;
}
} // namespace

std::optional<int> Parse::Int(std::string_view text) { return Whole<int>(text); }
std::optional<std::int64_t> Parse::Long(std::string_view text) { return Whole<std::int64_t>(text); }

std::optional<double> Parse::Double(std::string_view text) {
    const std::optional<double> number = Whole<double>(text);
    // from_chars also accepts "inf" and "nan".
    return number && std::isfinite(*number) ? number : std::nullopt;
}

std::optional<float> Parse::Float(std::string_view text) {
    const std::optional<double> number = Double(text);
    // 1e300, for example, is a finite double but too large for a float.
    if (!number || !std::isfinite(static_cast<float>(*number))) return std::nullopt;
    return static_cast<float>(*number);
}
