#pragma once

#include "engine/base/Color.h"
#include "engine/base/Math.h"

#include <memory>

class Texture;

// What jelly, stone and water see around them.
namespace EnvironmentTextures {
// The world around the island as light: longitude to the right, +z in the middle, latitude upward.
std::unique_ptr<Texture> CreateEnvironment(Vec3 toSun);
// Waves that repeat: their slopes as a normal map, and the height as alpha.
std::unique_ptr<Texture> CreateWaterNoise();

// The display colour in one direction, with the sun far above 1.
Color Paint(Vec3 direction, float longitude, Vec3 toSun);
} // namespace EnvironmentTextures
