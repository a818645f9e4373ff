#pragma once

#include "engine/base/Color.h"

#include <functional>
#include <memory>
#include <span>
#include <string>

class Texture;

// Colour and height of a point on a painted surface.
struct Surface {
    ::Color Color;
    float Height = 0;
};

// Textures for the stone shader: colours with the height in alpha, and a normal map of the slopes.
struct SurfacePictures {
    std::unique_ptr<Texture> Albedo, Normal;
};

struct SurfaceRecipe {
    std::string Name; // the textures are named after it, with "Albedo" and "Normal" added
    int Width = 1, Height = 1;
    bool Repeat = false;
    float Steepness = 1; // how steep the slopes appear in the normal map
    // Alpha rises from LeastAlpha to 1 between these two heights.
    float LeastAlpha = 0.55f, HeightFrom = 0, HeightTo = 1;
};

// Calls paintRow for every row, on several threads. Row 0 is the bottom row.
SurfacePictures PaintSurface(const SurfaceRecipe& recipe,
                             const std::function<void(int y, std::span<Surface> row)>& paintRow);

// Makes a normal map from heights, with the surface normal in red, green and blue.
std::unique_ptr<Texture> PaintNormals(std::string name, std::span<const float> heights, int width, float steepness,
                                      bool repeat);
