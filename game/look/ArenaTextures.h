#pragma once

#include "engine/base/Math.h"

#include <span>

class Texture;
struct Surface;

// Textures of carved stone for the ring arena. In colour textures, alpha holds the height of the surface.
namespace ArenaTextures {
inline constexpr float FloorExtent = 7.9f;            // the floor covers x and z from -7.9 to 7.9 in the world
inline constexpr float WallWidth = 4, WallHeight = 2; // size of a wall texture in units, after which it repeats

// Radii are listed from the outermost ring inward; the last one is the edge of the central disc. The floor is painted
// only once, for the rings of the first call.
Texture& FloorAlbedo(std::span<const float> ringRadii);
Texture& FloorNormal(std::span<const float> ringRadii);
Texture& WallAlbedo();
Texture& WallNormal();

Surface FloorPixel(Vec2 world, std::span<const float> ringRadii);
Surface WallPixel(Vec2 place); // position along the wall and upward, in units
void ResetStatics();
} // namespace ArenaTextures
