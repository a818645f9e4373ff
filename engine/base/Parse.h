#pragma once

#include <cstdint>
#include <optional>
#include <string_view>

// Numbers in files, options and answers. They never follow the user's language: "." is the decimal point,
// digits are not grouped. Blanks around them and a sign are allowed, anything else gives none.
//     const int port = Parse::Int(text).value_or(7777);
namespace Parse {
std::optional<int> Int(std::string_view text);
std::optional<std::int64_t> Long(std::string_view text);
// An exponent is allowed; what is not finite gives none.
std::optional<float> Float(std::string_view text);
std::optional<double> Double(std::string_view text);
} // namespace Parse
