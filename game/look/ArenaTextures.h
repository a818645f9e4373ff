#pragma once

#include "engine/base/Color.h"
#include "engine/base/Math.h"

#include <memory>
#include <span>
#include <string>
#include <vector>

class Texture;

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

struct Surface {
    ::Color Color;
    float Height = 0;
};
Surface FloorPixel(Vec2 world, std::span<const float> ringRadii);
Surface WallPixel(Vec2 place); // along the wall and up, in world units

// For other painted grounds.
std::unique_ptr<Texture> CreateTexture(std::string name, int width, int height, std::vector<Color32> pixels,
                                       bool isData, bool repeat);
std::vector<Color32> HeightToNormals(std::span<const float> heights, int width, int height, float strength,
                                     bool repeat);
void ResetStatics();
} // namespace ArenaTextures
