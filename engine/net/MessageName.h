#pragma once

#include "engine/base/Hash.h"

#include <cstdint>
#include <string_view>

// The name of a network message in code. Only two bytes, made from the name, are sent.
struct MessageName {
    std::uint16_t Id;

    constexpr MessageName(const char* name) : MessageName(std::string_view(name)) {}
    constexpr MessageName(std::string_view name) : Id(Shorten(name)) {}
    constexpr explicit MessageName(std::uint16_t id) : Id(id) {}
    constexpr auto operator<=>(const MessageName&) const = default;

    // Lowest number for a name; those below are for the transport's own messages.
    static constexpr std::uint16_t FirstFree = 16;

private:
    static constexpr std::uint16_t Shorten(std::string_view name) {
        const std::uint32_t hash = Hash::Fnv(name);
        return static_cast<std::uint16_t>(FirstFree + (hash ^ (hash >> 16)) % (65536 - FirstFree));
    }
};
