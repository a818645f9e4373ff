#pragma once

class Texture;

// Textures for ability effects on the ground and around creatures. Each is painted on first use.
namespace AbilityTextures {
Texture& Vortex(); // three spiral arms in white
Texture& VortexGlow();
Texture& Ink(); // grey, to be tinted
Texture& Aura();
Texture& Bubble();
void ResetStatics();
} // namespace AbilityTextures
