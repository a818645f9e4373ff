#pragma once

#include "engine/base/Math.h"

#include <vector>

// Numbers for every pixel of a square picture, worked out from how much of each pixel a shape covers.
using PixelField = std::vector<float>;

// How far pixels outside lie from the shape's outline. It runs through the middle of half covered ones, and pixels
// further in all have the same small number below 0.
class DistanceField {
public:
    DistanceField(const PixelField& coverage, int size);
    float operator()(Vec2 point) const;

private:
    int size;
    PixelField distances;
};

// The shape as a cushion: it rises from 0 at the outline toward 1, most of it over the reach, in pixels. Unlike
// the distance it has no ridges.
class Cushion {
public:
    Cushion(const PixelField& coverage, int size, float reach);
    // The way down, as steep as the surface of a ball: of length 1 at the rim, 0 on top.
    Vec2 Lean(int x, int y) const;

private:
    float At(int x, int y) const;

    int size;
    float reach;
    PixelField heights;
};
