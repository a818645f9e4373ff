#pragma once

#include <cstddef>
#include <optional>
#include <string>
#include <string_view>

// Random numbers, hashes and encodings. Binary data is passed as strings of raw bytes.
namespace Crypto {
std::string RandomBytes(std::size_t count); // cryptographically secure random bytes
std::string Guid();                         // a random id of 32 lower-case hexadecimal digits

std::string Sha256(std::string_view bytes); // the hash as 32 raw bytes
std::string HmacSha256(std::string_view key, std::string_view bytes);

std::string Hex(std::string_view bytes); // the bytes as lower-case hexadecimal digits
std::string Base64(std::string_view bytes);
std::optional<std::string> FromBase64(std::string_view text);
} // namespace Crypto
