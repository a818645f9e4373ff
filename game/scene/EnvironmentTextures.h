#pragma once

#include "engine/base/Color.h"
#include "engine/base/Math.h"

#include <memory>

class Texture;

// Textures for reflections and water, shared by many materials.
namespace EnvironmentTextures {
// A panorama of the world around the island in linear light, for reflections. Longitude runs to the right with +z in
// the middle, latitude upward.
std::unique_ptr<Texture> CreateEnvironment(Vec3 toSun);
// Repeating waves: a normal map of their slopes, with their height in the alpha.
std::unique_ptr<Texture> CreateWaterNoise();

// The panorama's display colour in one direction. The sun is far brighter than 1.
Color Paint(Vec3 direction, float longitude, Vec3 toSun);
} // namespace EnvironmentTextures
