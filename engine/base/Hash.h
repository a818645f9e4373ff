#pragma once

#include <cstdint>
#include <type_traits>

namespace Hash {
// FNV-1a hash, the same in every run and on every device. Takes a std::string_view or Unicode::Units.
template <class Text> constexpr std::uint32_t Fnv(const Text& text) {
    std::uint32_t hash = 2166136261;
    for (const auto unit : text) hash = (hash ^ static_cast<std::make_unsigned_t<decltype(unit)>>(unit)) * 16777619;
    return hash;
}
} // namespace Hash
