#pragma once

#include "game/ui/Ui.h"

#include <functional>
#include <string>

class MainMenu;

// Below the hero: when the next tournament begins, and the mode that PLAY starts.
namespace EventBlock {
RectTransform& Create(MainMenu& menu, RectTransform& parent);
// A band with a picture at its head, whose text is written anew all the time. It is as wide as its place.
RectTransform& Strip(std::string name, RectTransform& parent, std::string_view art, std::string_view color,
                     const UiPlace& place, std::function<std::string()> text, float textEnd = 50);
} // namespace EventBlock
