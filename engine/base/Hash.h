#pragma once

#include <cstdint>
#include <type_traits>

namespace Hash {
// FNV-1a: the same for the same text in every run and on every device. Of a std::string_view, or of Unicode::Units.
template <class Text> constexpr std::uint32_t Fnv(const Text& text) {
    std::uint32_t hash = 2166136261;
    for (const auto unit : text) hash = (hash ^ static_cast<std::make_unsigned_t<decltype(unit)>>(unit)) * 16777619;
    return hash;
}
} // namespace Hash
