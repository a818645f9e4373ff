#pragma once

#include <optional>
#include <string>
#include <string_view>

// Texts that nobody reads or changes unnoticed without the key. The same text looks different every time.
namespace MaskedText {
std::string Mask(std::string_view text, std::string_view key);
std::optional<std::string> Unmask(std::string_view masked, std::string_view key);
} // namespace MaskedText
