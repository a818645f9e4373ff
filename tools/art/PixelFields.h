#pragma once

#include "engine/base/Math.h"

#include <vector>

// One number for each pixel of a square picture. The classes below start from a shape's coverage: how much of each
// pixel it fills, 0 to 1.
using PixelField = std::vector<float>;

// The distance of each pixel to a shape's outline, which runs through the half covered pixels. All pixels further
// inside have the same small negative value.
class DistanceField {
public:
    DistanceField(const PixelField& coverage, int size);
    float operator()(Vec2 point) const;

private:
    int size;
    PixelField distances;
};

// Inflates a shape like a cushion. Its height rises from 0 at the outline toward 1, mostly within `reach` pixels.
// Unlike a distance field, it has no ridges.
class Cushion {
public:
    Cushion(const PixelField& coverage, int size, float reach);
    // The downhill direction at a pixel, with a length from 0 on top to 1 at the rim, as on a ball.
    Vec2 Lean(int x, int y) const;

private:
    float At(int x, int y) const;

    int size;
    float reach;
    PixelField heights;
};
