#pragma once

#include "engine/base/Color.h"

#include <vector>

// An image in display colours (sRGB). Row 0 is the bottom row.
struct Picture {
    int Width = 0, Height = 0;
    std::vector<Color32> Pixels;

    Color32& At(int x, int y) {
        return Pixels[static_cast<std::size_t>(y) * static_cast<std::size_t>(Width) + static_cast<std::size_t>(x)];
    }
    Color32 At(int x, int y) const { return const_cast<Picture*>(this)->At(x, y); }
};
