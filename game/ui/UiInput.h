#pragma once

#include "engine/ui/InputField.h"
#include "game/ui/art/UiIcon.h"

#include <string>
#include <string_view>

struct UiPlace;

// Single lines to type into.
namespace UiInput {
struct Options {
    int CharacterLimit = 0; // none
    float FontSize = 26;
    bool Password = false;
    EditedText::Filter Filter;
    UiIcon Icon = UiIcon::None;
};
// The placeholder is no key.
InputField& Create(std::string name, RectTransform& parent, std::string_view placeholder, const UiPlace& place,
                   Options options);

// What may be typed. Codes come out in capitals.
EditedText::Filter CodeFilter();
EditedText::Filter NameFilter();
} // namespace UiInput
