#pragma once

#include "game/ui/Ui.h"

#include <functional>
#include <string>

class MainMenu;

// The block at the bottom of the home screen: the countdown to the next tournament, and the mode that PLAY starts.
namespace EventBlock {
RectTransform& Create(MainMenu& menu, RectTransform& parent);
// A strip with a picture at its left end. Its text is updated several times a second.
RectTransform& Strip(std::string name, RectTransform& parent, std::string_view art, std::string_view color,
                     const UiPlace& place, std::function<std::string()> text, float textEnd = 50);
} // namespace EventBlock
