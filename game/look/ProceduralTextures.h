#pragma once

class Sprite;
class Texture;

// Small white pictures that many places share and tint. Each is painted when it is first asked for.
namespace ProceduralTextures {
Sprite& Circle(); // both can be stretched into pills and bars
Sprite& Ring();
Sprite& Crown(); // golden
Texture& CrownTexture();

Texture& SoftDisc(); // of shadows
Texture& Bubble();
Texture& Spark();
Texture& Puff();
Texture& Trail(); // clear along both long edges
void ResetStatics();
} // namespace ProceduralTextures
