#pragma once

#include "engine/base/Color.h"

class Sprite;

enum class MascotKind { Blue, Pink, Green, Gold, Orange };

// The pictures of the figures that greet the player: those that ship, else painted ones.
namespace BootArt {
// Where the body lies in its picture, as shares of it. The feet are also its pivot.
inline constexpr float BodyLeft = 0.1f, BodyRight = 0.9f, BodyBottom = 0.127f, BodyTop = 0.81f;
inline constexpr float BodyWidth = BodyRight - BodyLeft, BodyHeight = BodyTop - BodyBottom;

Color Tint(MascotKind kind);
Sprite* Mascot(MascotKind kind);
Sprite* ContactShadow(); // of 160 x 56 pixels
void ResetStatics();
} // namespace BootArt
