#pragma once

#include "engine/render/Texture.h"

// A texture's smaller sizes, each the mean of two by two texels of the one before. Drivers can make them too, but one
// that draws with the processor does so by drawing into the texture, and may then hold up every picture that reads it.
class TextureMips {
public:
    struct Level {
        int Width, Height;
        std::vector<std::uint8_t> Bytes; // in the texture's format
        int FirstRow = 0, EndRow = 0;    // what the last update changed
    };

    // After some rows of the texture have changed. Display colours are mixed as light or as they are.
    void Update(const Texture& texture, bool asLight, int firstRow, int endRow);
    const std::vector<Level>& Levels() const { return levels; }

private:
    std::vector<Level> levels;
};
