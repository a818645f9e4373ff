#pragma once

#include "engine/base/Color.h"
#include "engine/base/Math.h"

#include <cstdint>

// Light is what the renderer computes with: twice the number is twice the light. Display colours become light
// here, and by the same curve in textures that hold colours; the last pass of a frame turns light back.
// A channel above 1 is taken as it is.
float ToLight(float channel);
Vec4 ToLight(Color color);

// Four channels as the graphics card reads them.
struct HalfColor {
    std::uint16_t R = 0, G = 0, B = 0, A = 0;
};
HalfColor ToHalf(Vec4 color);
HalfColor ToHalfLight(Color color);
HalfColor ToHalfLight(Color32 color);
