#pragma once

class Texture;

// Textures for ability effects on the ground and around creatures. Each is painted on first use.
namespace AbilityTextures {
Texture& Vortex(); // picture of three white spiral arms, for the black hole
Texture& VortexGlow();
Texture& Ink(); // grey picture of an ink pool, to be tinted
Texture& Aura();
Texture& Bubble();
void ResetStatics();
} // namespace AbilityTextures
