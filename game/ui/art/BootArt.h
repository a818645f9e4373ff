#pragma once

#include "engine/base/Color.h"

#include <memory>

class Material;
class Sprite;

enum class MascotKind { Blue, Pink, Green, Gold, Orange };

// The pictures of the screen that greets the player, and of its figures: those that ship, else painted ones.
namespace BootArt {
// Where the body lies in its picture, as shares of it. The feet are also its pivot.
inline constexpr float BodyLeft = 0.1f, BodyRight = 0.9f, BodyBottom = 0.127f, BodyTop = 0.81f;
inline constexpr float BodyWidth = BodyRight - BodyLeft, BodyHeight = BodyTop - BodyBottom;

Color Tint(MascotKind kind);
Sprite* Mascot(MascotKind kind);
Sprite* ContactShadow();    // 160 x 56 pixels
Sprite* SoftDisc();         // 96 x 96, a white glow
Sprite* Droplet();          // 48 x 48, a white bead
Sprite* Sparkle();          // 96 x 96, a white star with four points
Sprite* GradientFallback(); // 160 x 90, violet, where the moving backdrop can't be drawn
// Violet light over a slow jelly sea, with a round hole: _Phase in seconds, _Aspect of the image, _HoleCenter as shares
// of it, _HoleRadius in its heights. A new one each time; none where it can't be drawn.
std::unique_ptr<Material> CreateBackdropMaterial();
void ResetStatics();
} // namespace BootArt
