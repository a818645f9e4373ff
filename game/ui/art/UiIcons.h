#pragma once

#include "engine/base/Math.h"
#include "engine/base/Task.h"
#include "game/ui/art/UiIcon.h"

#include <string_view>
#include <vector>

class Sprite;
enum class AbilityKind;
enum class Currency;

// Pictures of the pictograms: art that ships, else painted white ones that callers tint.
namespace UiIcons {
Sprite* Get(UiIcon icon);    // none for None
bool IsColored(UiIcon icon); // not to be tinted
UiIcon Of(AbilityKind ability);
// The part of a picture that one sees, as shares of its size: icons side by side should look alike in size.
Rect InkOf(const Sprite& picture);
Task<> Prepare(std::vector<UiIcon> icons); // one in a frame, before a screen needs them: painting takes its time
void ResetStatics();
} // namespace UiIcons

// Coloured pictures that ship, by name: "Crown". None when it is missing.
namespace UiIconArt {
Sprite* Get(std::string_view name);
Sprite* Of(Currency currency);
std::string_view NameOf(UiIcon icon); // empty for most
void ResetStatics();
} // namespace UiIconArt
