#pragma once

#include <optional>
#include <string>
#include <string_view>

// Encrypts and signs short texts with a key. The same text gives a different result every time.
namespace MaskedText {
std::string Mask(std::string_view text, std::string_view key);
std::optional<std::string> Unmask(std::string_view masked, std::string_view key);
} // namespace MaskedText
