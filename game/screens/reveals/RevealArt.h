#pragma once

class Material;
class Sprite;

// Light effects for reveals: white pictures that are sharp enough to fill the screen, and a material that draws them
// additively. Each is created on first use.
namespace RevealArt {
Sprite* Rays();
Sprite* Glow();
Sprite* Ring();
Material* Light(); // additive material; null if the device can't draw it: pictures are then blended normally
void ResetStatics();
} // namespace RevealArt
