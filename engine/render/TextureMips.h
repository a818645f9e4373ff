#pragma once

#include "engine/render/Texture.h"

// Makes the smaller versions (mip levels) of a texture. Each texel is the mean of 2 x 2 texels of the level before.
// Graphics drivers can do this too, but those that draw with the CPU may hold up every frame that reads the texture.
namespace TextureMips {
struct Level {
    int Width, Height;
    std::vector<std::uint8_t> Bytes; // pixels in the texture's format
};

// Makes levels down to a single texel, but no more than the given number. With asLight, display colours are converted
// to light before mixing.
std::vector<Level> Make(std::span<const std::uint8_t> pixels, Int2 size, PixelFormat format, bool asLight,
                        int most = 32);
} // namespace TextureMips
