#pragma once

#include <cstdint>
#include <optional>
#include <string_view>

// Parses numbers from files, options and server answers. The user's language does not matter: "." is the decimal point
// and digits are not grouped. Surrounding blanks and a sign are allowed; anything else returns none.
//     const int port = Parse::Int(text).value_or(7777);
namespace Parse {
std::optional<int> Int(std::string_view text);
std::optional<std::int64_t> Long(std::string_view text);
// Parses a number with a decimal point. Exponents are allowed; infinity and NaN return none.
std::optional<float> Float(std::string_view text);
std::optional<double> Double(std::string_view text);
} // namespace Parse
