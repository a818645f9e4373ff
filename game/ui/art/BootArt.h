#pragma once

#include "engine/base/Color.h"

#include <memory>

class Material;
class Sprite;

enum class MascotKind { Blue, Pink, Green, Gold, Orange };

// Pictures of the start-up screen and its mascots: shipped art, or painted stand-ins where it is missing.
namespace BootArt {
// Where the mascot's body lies in its picture, as fractions of the picture. The pivot is at its feet.
inline constexpr float BodyLeft = 0.1f, BodyRight = 0.9f, BodyBottom = 0.127f, BodyTop = 0.81f;
inline constexpr float BodyWidth = BodyRight - BodyLeft, BodyHeight = BodyTop - BodyBottom;

Color Tint(MascotKind kind);
Sprite* Mascot(MascotKind kind);
Sprite* ContactShadow();    // picture of the shadow on the ground, 160 x 56 pixels
Sprite* SoftDisc();         // picture of a white glow, 96 x 96 pixels
Sprite* Droplet();          // picture of a white bead, 48 x 48 pixels
Sprite* Sparkle();          // picture of a white star with four points, 96 x 96 pixels
Sprite* GradientFallback(); // violet picture, 160 x 90 pixels, shown when the animated backdrop can't be drawn
// Material of the animated backdrop: violet light over a slow jelly sea, with a round hole. Its properties are _Phase
// in seconds, _Aspect of the image, _HoleCenter as a fraction of the image and _HoleRadius as a fraction of its height.
// Creates a new one on each call; null when it can't be drawn.
std::unique_ptr<Material> CreateBackdropMaterial();
void ResetStatics();
} // namespace BootArt
