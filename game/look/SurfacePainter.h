#pragma once

#include "engine/base/Color.h"

#include <functional>
#include <memory>
#include <span>
#include <string>

class Texture;

// A point of a painted ground.
struct Surface {
    ::Color Color;
    float Height = 0;
};

// A ground as stone shaders want it: its colours, with the height as alpha, and its slopes as a normal map.
struct SurfacePictures {
    std::unique_ptr<Texture> Albedo, Normal;
};

struct SurfaceRecipe {
    std::string Name; // of the ground; "Albedo" and "Normal" are added
    int Width = 1, Height = 1;
    bool Repeat = false;
    float Steepness = 1; // of the slopes
    // Alpha rises from its least value to 1 while the height goes from one of these to the other.
    float LeastAlpha = 0.55f, HeightFrom = 0, HeightTo = 1;
};

// The rows, row 0 at the bottom, are painted on several threads.
SurfacePictures PaintSurface(const SurfaceRecipe& recipe,
                             const std::function<void(int y, std::span<Surface> row)>& paintRow);

// Red, green and blue are the direction that a field of heights faces.
std::unique_ptr<Texture> PaintNormals(std::string name, std::span<const float> heights, int width, float steepness,
                                      bool repeat);
