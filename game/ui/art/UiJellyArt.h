#pragma once

#include "game/ui/art/PillStyle.h"

#include <string_view>

class Sprite;

// Shipped art of capsules and bubbles, by colour: Green, Gold, Blue, Pink, Red, Purple, Teal, Orange, Mint, Grey, White
// and Glass. Null when the art is missing.
namespace UiJellyArt {
std::string_view ColorOf(const UiArt::PillStyle& style);
Sprite* Body(std::string_view color); // picture of a capsule's body
Sprite* Lip(std::string_view color);  // picture of the lip below a capsule's body
Sprite* Bubble(std::string_view color);
void ResetStatics();
} // namespace UiJellyArt
