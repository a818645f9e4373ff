#pragma once

class RectTransform;

// Buttons for all languages of the game, each with its own name. The current language is highlighted.
namespace LanguagePicker {
// Adds the buttons below this vertical position, centred on the page. Returns the position below the last row.
float Build(RectTransform& page, float y, float width);
} // namespace LanguagePicker
