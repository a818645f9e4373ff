#pragma once

#include "engine/base/Color.h"
#include "engine/base/Math.h"

#include <cstdint>

// The renderer computes with linear light: twice the number is twice the light. These functions convert display colours
// (sRGB) to light; the graphics card does the same for textures that hold colours. The last pass of a frame converts
// light back. Channels above 1 stay as they are.
float ToLight(float channel);
Vec4 ToLight(Color color);

// A colour of four half floats, as the graphics card reads it.
struct HalfColor {
    std::uint16_t R = 0, G = 0, B = 0, A = 0;
};
HalfColor ToHalf(Vec4 color);
HalfColor ToHalfLight(Color color);
HalfColor ToHalfLight(Color32 color);
