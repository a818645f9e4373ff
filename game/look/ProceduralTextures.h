#pragma once

class Sprite;
class Texture;

// Small white pictures that are shared and tinted in many places. Each is painted on first use.
namespace ProceduralTextures {
Sprite& Circle(); // Circle and Ring can be stretched into pills and bars
Sprite& Ring();
Sprite& Crown(); // picture of a golden crown
Texture& CrownTexture();

Texture& SoftDisc(); // picture of a soft round spot, for shadows
Texture& Bubble();
Texture& Spark();
Texture& Puff();
Texture& Trail(); // picture of a band that is transparent along both long edges
void ResetStatics();
} // namespace ProceduralTextures
