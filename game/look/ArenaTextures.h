#pragma once

#include "engine/base/Math.h"

#include <span>

class Texture;
struct Surface;

// The carved stone of the ring arena. The alpha of a colour picture is its painted height.
namespace ArenaTextures {
inline constexpr float FloorExtent = 7.9f;            // the floor covers world x and z from -7.9 to 7.9
inline constexpr float WallWidth = 4, WallHeight = 2; // world units that the wall covers before it repeats

// Ring radii stand from the outermost one inward; the last one bounds the disc in the middle.
// The floor is painted once, for the rings of the first call.
Texture& FloorAlbedo(std::span<const float> ringRadii);
Texture& FloorNormal(std::span<const float> ringRadii);
Texture& WallAlbedo();
Texture& WallNormal();

Surface FloorPixel(Vec2 world, std::span<const float> ringRadii);
Surface WallPixel(Vec2 place); // along the wall and up, in world units
void ResetStatics();
} // namespace ArenaTextures
