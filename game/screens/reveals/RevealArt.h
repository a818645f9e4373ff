#pragma once

class Material;
class Sprite;

// The light of reveals: white pictures, fine enough for the whole screen, and a material that adds them to what lies
// below. Each is painted when it is first asked for.
namespace RevealArt {
Sprite* Rays();
Sprite* Glow();
Sprite* Ring();
Material* Light(); // none where it can't be drawn: then they lie over it as other pictures do
void ResetStatics();
} // namespace RevealArt
