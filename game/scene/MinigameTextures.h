#pragma once

#include "engine/base/Math.h"

class Texture;

// Ground textures of the islands. The alpha of an albedo texture is the height of the painted surface.
namespace MinigameTextures {
inline constexpr float PaverTile = 4, SandTile = 6; // world units after which the texture repeats

Texture& PaverAlbedo();
Texture& PaverNormal();
Texture& SandAlbedo();
Texture& SandNormal();

struct PitchPictures {
    Texture& Albedo;
    Texture& Normal;
    Rect Area; // the part of the ground that the textures cover
};
// A football pitch with grass around it. Cached until the area changes.
PitchPictures Pitch(Vec2 half, Vec2 margin, float goalHalfWidth);
void ResetStatics();
} // namespace MinigameTextures
