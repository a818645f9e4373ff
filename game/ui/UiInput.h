#pragma once

#include "engine/ui/InputField.h"

#include <string>
#include <string_view>

enum class UiIcon;
struct UiPlace;

// Creates single-line text fields, and filters for what players type there.
namespace UiInput {
struct Options {
    int CharacterLimit = 0; // largest number of characters; 0 means no limit
    float FontSize = 26;
    bool Password = false;
    EditedText::Filter Filter;
    UiIcon Icon{};
};
// Adds a text field. The placeholder is shown as it is; it is not a text key.
InputField& Create(std::string name, RectTransform& parent, std::string_view placeholder, const UiPlace& place,
                   Options options);

// Filters for the characters a player may type. CodeFilter turns letters into capitals.
EditedText::Filter CodeFilter();
EditedText::Filter NameFilter();
} // namespace UiInput
