#pragma once

#include "engine/base/Math.h"
#include "engine/base/Task.h"

#include <string_view>
#include <vector>

class Sprite;
enum class AbilityKind;
enum class Currency;
enum class UiIcon;

// Pictures of the icons: shipped art, or painted white glyphs that callers tint.
namespace UiIcons {
Sprite* Get(UiIcon icon);    // null for UiIcon::None
bool IsColored(UiIcon icon); // true when the picture has its own colours and must not be tinted
UiIcon Of(AbilityKind ability);
// Visible part of a picture, as fractions of its size. Used to make icons side by side look equally large.
Rect InkOf(const Sprite& picture);
Task<> Prepare(std::vector<UiIcon> icons); // paints one icon per frame, because painting is slow
void ResetStatics();
} // namespace UiIcons

// Shipped coloured pictures by name, such as "Crown". Null when the picture is missing.
namespace UiIconArt {
Sprite* Get(std::string_view name);
Sprite* Of(Currency currency);
std::string_view NameOf(UiIcon icon); // empty for icons without a coloured picture
void ResetStatics();
} // namespace UiIconArt
