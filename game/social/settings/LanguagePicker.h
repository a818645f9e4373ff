#pragma once

class RectTransform;

// All languages of the game by their own names, one of them chosen.
namespace LanguagePicker {
// Below this height of the page, in the middle. Gives the height below the last row.
float Build(RectTransform& page, float y, float width);
} // namespace LanguagePicker
