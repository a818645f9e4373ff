#pragma once

#include "game/ui/art/PillStyle.h"

#include <string_view>

class Sprite;

// Shipped art of capsules and bubbles, by colour: Green, Gold, Blue, Pink, Red, Purple, Teal, Orange, Mint, Grey, White
// and Glass. Null when the art is missing.
namespace UiJellyArt {
std::string_view ColorOf(const UiArt::PillStyle& style);
Sprite* Body(std::string_view color); // body of a capsule
Sprite* Lip(std::string_view color);  // lip below a capsule's body
Sprite* Bubble(std::string_view color);
void ResetStatics();
} // namespace UiJellyArt
