#pragma once

namespace Noise {
// Smooth noise between 0 and 1, the same on every device; 0.5 wherever both coordinates are whole.
float Perlin(float x, float y);
} // namespace Noise
