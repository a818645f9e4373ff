#pragma once

#include <cstddef>
#include <optional>
#include <string>
#include <string_view>

// Bytes travel in strings.
namespace Crypto {
std::string RandomBytes(std::size_t count); // that nobody can guess
std::string Guid();                         // 32 lower-case hexadecimal digits

std::string Sha256(std::string_view bytes); // 32 bytes
std::string HmacSha256(std::string_view key, std::string_view bytes);

std::string Hex(std::string_view bytes); // lower-case
std::string Base64(std::string_view bytes);
std::optional<std::string> FromBase64(std::string_view text);
} // namespace Crypto
