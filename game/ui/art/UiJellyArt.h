#pragma once

#include "game/ui/art/UiArt.h"

#include <string_view>

// Art of capsules and bubbles that ships, by colour: Green, Gold, Blue, Pink, Red, Purple, Teal, Orange, Mint, Grey,
// White and Glass. None when it is missing.
namespace UiJellyArt {
std::string_view ColorOf(const UiArt::PillStyle& style);
Sprite* Body(std::string_view color); // of a capsule
Sprite* Lip(std::string_view color);  // below it
Sprite* Bubble(std::string_view color);
void ResetStatics();
} // namespace UiJellyArt
