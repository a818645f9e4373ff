#pragma once

#include "engine/render/Texture.h"

// A texture's smaller sizes, each the mean of two by two texels of the one before. Drivers can make them too, but one
// that draws with the processor does so by drawing into the texture, and may then hold up every picture that reads it.
namespace TextureMips {
struct Level {
    int Width, Height;
    std::vector<std::uint8_t> Bytes; // in the texture's format
};

// Down to one texel, or the given number of levels. Display colours are mixed as light or as they are.
std::vector<Level> Make(std::span<const std::uint8_t> pixels, Int2 size, PixelFormat format, bool asLight,
                        int most = 32);
} // namespace TextureMips
