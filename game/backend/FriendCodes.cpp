/*
 * Derives a friend code from a player id by hashing, and converts codes between their raw,
 * displayed and typed forms.
 */
#include "game/backend/FriendCodes.h"

#include "engine/base/Unicode.h"

#include <cstdint>
#include <fmt/format.h>

namespace {
constexpr std::string_view Prefix = "NORBLE";
}

std::string FriendCodes::FromPlayerId(std::string_view playerId) {
    std::uint64_t hash = 0x14650FB0739D0383;
    for (const char16_t unit : Unicode::Units(playerId.empty() ? "guest" : playerId))
        hash = (hash ^ unit) * 0x100000001B3;
    std::string code;
    // Each letter takes the lowest 5 bits, from 0 for 'A' to 31 for '9', so a code uses 40 bits of
    // the hash.
    for (; code.size() < Length; hash >>= 5) code += Alphabet[hash & 31];
    return code;
}

std::string FriendCodes::Pretty(std::string_view raw) {
    if (raw.size() != Length) return std::string(raw);
    return fmt::format("{}-{}-{}", Prefix, raw.substr(0, 4), raw.substr(4));
}

std::optional<std::string> FriendCodes::Normalize(std::string_view input) {
    const std::string typed = Unicode::ToUpper(Unicode::Trim(input));
    std::string code;
    // The prefix contains an O, which the alphabet lacks, so a valid raw code can't lose its first
    // letters here.
    for (const char letter : std::string_view(typed).substr(typed.starts_with(Prefix) ? Prefix.size() : 0)) {
        if (letter == ' ' || letter == '-') continue;
        if (Alphabet.find(letter) == std::string_view::npos) return std::nullopt;
        code += letter;
    }
    if (code.size() != Length) return std::nullopt;
    return code;
}
