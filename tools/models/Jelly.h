#pragma once

#include "tools/models/Model.h"

// A creature at rest, of radius 1: an egg on a tucked foot. Its face tilts up to whoever looks down on it.
namespace Jelly {
constexpr float Height = 1.28f;
Model Make();
float RadiusAt(float height);
// How high the surface lies at that distance from the axis, below the top: 0 or less.
float TopAt(float out);
} // namespace Jelly
