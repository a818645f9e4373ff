#pragma once

#include <array>
#include <string_view>

class RectTransform;

// A row of buttons for the graphics quality. The current setting is highlighted.
namespace QualityPicker {
inline constexpr std::array<std::string_view, 4> Options{"auto", "low", "medium", "high"};
// Adds the row below this vertical position, centred on the page. Returns the position below it.
float Build(RectTransform& page, float y, float width);
} // namespace QualityPicker
