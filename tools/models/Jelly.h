#pragma once

#include "tools/models/Model.h"

// The shape of a norble at rest, with radius 1: an egg that narrows toward the ground. Its sides lean back, so that the
// face looks up at the camera.
namespace Jelly {
constexpr float Height = 1.28f;
Model Make();
float RadiusAt(float height);
// Height of the surface at a distance from the vertical axis, relative to the top: 0 or negative.
float TopAt(float out);
} // namespace Jelly
