#include "game/backend/rest/MaskedText.h"

#include "engine/base/Crypto.h"
#include "engine/base/Unicode.h"

#include <cstdint>

// Format of a masked text: "v1:", then in base64 a random nonce, the text XORed with a stream of hashes, and a
// shortened signature.
namespace {
constexpr std::string_view Version = "v1:";
constexpr std::size_t NonceLength = 16, SignatureLength = 8; // lengths of the nonce and the signature, in bytes

std::string Joined(std::string_view one, std::string_view other) { return std::string(one).append(other); }

std::string UnderStream(std::string_view text, std::string_view key, std::string_view nonce) {
    std::string result(text);
    std::string block;
    for (std::size_t at = 0; at < result.size(); ++at) {
        const std::size_t place = at % 32; // a SHA-256 hash has 32 bytes
        if (place == 0) {
            const auto number = static_cast<std::uint32_t>(at / 32);
            std::string counter;
            for (const int shift : {24, 16, 8, 0}) counter += static_cast<char>(number >> shift);
            block = Crypto::Sha256(Joined(key, nonce) + counter);
        }
        result[at] = static_cast<char>(result[at] ^ block[place]);
    }
    return result;
}

std::string Signature(std::string_view text, std::string_view key, std::string_view nonce) {
    return Crypto::HmacSha256(Joined(MASK_LABEL, key), Joined(nonce, text)).substr(0, SignatureLength);
}

// Compares in constant time, so that timing reveals nothing about the right signature.
bool Same(std::string_view one, std::string_view other) {
    int difference = 0;
    for (std::size_t at = 0; at < SignatureLength; ++at) difference |= one[at] ^ other[at];
    return difference == 0;
}
} // namespace

std::string MaskedText::Mask(std::string_view text, std::string_view key) {
    const std::string nonce = Crypto::RandomBytes(NonceLength);
    return Joined(Version, Crypto::Base64(nonce + UnderStream(text, key, nonce) + Signature(text, key, nonce)));
}

std::optional<std::string> MaskedText::Unmask(std::string_view masked, std::string_view key) {
    if (!masked.starts_with(Version)) return std::nullopt;
    masked.remove_prefix(Version.size());
    const std::optional<std::string> decoded = Crypto::FromBase64(masked);
    if (!decoded || decoded->size() < NonceLength + SignatureLength) return std::nullopt;
    // Refuse other spellings of the same bytes: the last base64 letter may contain unused bits.
    if (Crypto::Base64(*decoded) != masked) return std::nullopt;
    const std::string_view bytes = *decoded, nonce = bytes.substr(0, NonceLength);
    const std::string_view hidden = bytes.substr(NonceLength, bytes.size() - NonceLength - SignatureLength);
    std::string text = UnderStream(hidden, key, nonce);
    if (!Same(Signature(text, key, nonce), bytes.substr(bytes.size() - SignatureLength))) return std::nullopt;
    return text;
}
