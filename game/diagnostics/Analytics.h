#pragma once

#include <initializer_list>
#include <string_view>
#include <utility>
#include <variant>

// What the game learns about how it is played. So far nobody is told.
namespace Analytics {
inline void Start() {} // once the player is known
using Detail = std::pair<std::string_view, std::variant<bool, int, std::string_view>>;
inline void Track(std::string_view /*event*/, std::initializer_list<Detail> /*details*/ = {}) {}
inline void Ad(std::string_view /*placement*/, std::string_view /*outcome*/) {}
inline void Screen(std::string_view /*page*/) {}
inline void MatchStart(std::string_view /*mode*/, bool /*online*/, int /*players*/, bool /*tournament*/) {}
inline void MatchEnd(std::string_view /*mode*/, int /*placement*/, int /*total*/, bool /*won*/, float /*seconds*/,
                     bool /*online*/) {}
} // namespace Analytics
