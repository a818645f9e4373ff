/*
 * Damages messages at random: of five equally likely draws, one gives pure noise, one cuts the
 * message short and three change single bytes.
 */
#pragma once

#include "engine/base/Random.h"

#include <cstdint>
#include <vector>

inline std::uint8_t AnyByte() { return static_cast<std::uint8_t>(Random::Range(0, 256)); }

// Turns a valid message into an invalid one: truncated, modified or random bytes.
inline std::vector<std::uint8_t> Spoil(std::vector<std::uint8_t> message) {
    const int length = static_cast<int>(message.size());
    switch (Random::Range(0, 5)) {
    case 0:
        // The noise has 0 to 59 bytes, whatever the length of the message was.
        message.resize(static_cast<std::size_t>(Random::Range(0, 60)));
        for (std::uint8_t& byte : message) byte = AnyByte();
        return message;
    case 1:
        // The full length is possible too, and then the message comes back unchanged.
        message.resize(static_cast<std::size_t>(Random::Range(0, length + 1)));
        return message;
    default:
        // Changes one to five bytes, while an empty message stays empty.
        for (int change = Random::Range(1, 6); length > 0 && change > 0; --change)
            message[static_cast<std::size_t>(Random::Range(0, length))] = Random::Chance(0.3f) ? 0xFF : AnyByte();
        return message;
    }
}
