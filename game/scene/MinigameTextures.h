#pragma once

#include "engine/base/Math.h"

class Texture;

// Floors of the islands. The alpha of a colour picture is its painted height.
namespace MinigameTextures {
inline constexpr float PaverTile = 4, SandTile = 6; // world units before the picture repeats

Texture& PaverAlbedo();
Texture& PaverNormal();
Texture& SandAlbedo();
Texture& SandNormal();

struct PitchPictures {
    Texture& Albedo;
    Texture& Normal;
    Rect Area; // of the ground that they cover
};
// A football pitch with grass around it. Painted again only when the area changes.
PitchPictures Pitch(Vec2 half, Vec2 margin, float goalHalfWidth);
void ResetStatics();
} // namespace MinigameTextures
