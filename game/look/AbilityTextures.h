#pragma once

class Texture;

// Pictures that abilities lay on the ground and around bodies. Each is painted when it is first asked for.
namespace AbilityTextures {
Texture& Vortex(); // three spiral arms, white
Texture& VortexGlow();
Texture& Ink(); // grey, to be tinted
Texture& Aura();
Texture& Bubble();
void ResetStatics();
} // namespace AbilityTextures
