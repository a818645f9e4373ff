#pragma once

#include <array>
#include <string_view>

class RectTransform;

// How fine the picture is: a row of buttons, one of them chosen.
namespace QualityPicker {
inline constexpr std::array<std::string_view, 4> Options{"auto", "low", "medium", "high"};
// Below this height of the page, in the middle. Gives the height below the row.
float Build(RectTransform& page, float y, float width);
} // namespace QualityPicker
