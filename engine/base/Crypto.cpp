/*
 * Wraps OpenSSL's random numbers, hashes and Base64 so that callers deal only with strings. If
 * OpenSSL can't deliver random bytes or a hash, these functions throw, whereas malformed Base64 is
 * an expected case and gives no value.
 */
#include "engine/base/Crypto.h"

#include <stdexcept>

#include <openssl/evp.h>
#include <openssl/hmac.h>
#include <openssl/rand.h>

namespace {
unsigned char* Bytes(std::string& text) { return reinterpret_cast<unsigned char*>(text.data()); }
const unsigned char* Bytes(std::string_view text) { return reinterpret_cast<const unsigned char*>(text.data()); }
} // namespace

std::string Crypto::RandomBytes(std::size_t count) {
    std::string bytes(count, '\0');
    // Only 1 means success; RAND_bytes reports errors as 0 or -1.
    if (RAND_bytes(Bytes(bytes), static_cast<int>(count)) != 1) throw std::runtime_error("no secure random bytes");
    return bytes;
}

std::string Crypto::Guid() { return Hex(RandomBytes(16)); }

std::string Crypto::Sha256(std::string_view bytes) {
    std::string digest(32, '\0');
    if (!EVP_Digest(bytes.data(), bytes.size(), Bytes(digest), nullptr, EVP_sha256(), nullptr))
        throw std::runtime_error("no SHA-256");
    return digest;
}

std::string Crypto::HmacSha256(std::string_view key, std::string_view bytes) {
    std::string code(32, '\0');
    if (!HMAC(EVP_sha256(), key.data(), static_cast<int>(key.size()), Bytes(bytes), bytes.size(), Bytes(code), nullptr))
        throw std::runtime_error("no HMAC-SHA-256");
    return code;
}

std::string Crypto::Hex(std::string_view bytes) {
    constexpr char Digits[] = "0123456789abcdef";
    std::string text;
    for (const char byte : bytes) {
        // Where char is signed, bytes from 128 up are negative, and shifting them would give a
        // negative index. The cast prevents this; the mask in the next step does so by itself.
        text += Digits[static_cast<unsigned char>(byte) >> 4];
        text += Digits[byte & 15];
    }
    return text;
}

std::string Crypto::Base64(std::string_view bytes) {
    // Each started group of three bytes takes four characters: 4 bytes need (4 + 2) / 3 * 4 = 8.
    std::string text((bytes.size() + 2) / 3 * 4, '\0');
    // The encoder also writes a closing zero, which lands on the string's own terminator.
    EVP_EncodeBlock(Bytes(text), Bytes(bytes), static_cast<int>(bytes.size()));
    return text;
}

std::optional<std::string> Crypto::FromBase64(std::string_view text) {
    if (text.size() % 4 != 0) return std::nullopt;
    std::string bytes(text.size() / 4 * 3, '\0');
    if (EVP_DecodeBlock(Bytes(bytes), Bytes(text), static_cast<int>(text.size())) < 0) return std::nullopt;
    // The decoder turns padding into zero bytes, which are cut off here: "QQ==" decodes to three
    // bytes, of which only "A" remains.
    bytes.resize(bytes.size() - (text.ends_with("==") ? 2 : text.ends_with('=') ? 1 : 0));
    if (Base64(bytes) != text) return std::nullopt; // refuse blanks and stray bits, which the decoder accepts
    return bytes;
}
