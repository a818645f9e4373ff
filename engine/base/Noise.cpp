#include "engine/base/Noise.h"

#include "engine/base/Math.h"

#include <cmath>
#include <cstdint>

namespace {
// How far the point lies along the slope that belongs to this corner of the grid.
float Slope(std::int64_t column, std::int64_t row, float x, float y) {
    constexpr float Diagonal = 0.70710678f;
    constexpr Vec2 Directions[] = {{1, 0},  {Diagonal, Diagonal},   {0, 1},  {-Diagonal, Diagonal},
                                   {-1, 0}, {-Diagonal, -Diagonal}, {0, -1}, {Diagonal, -Diagonal}};
    std::uint32_t mixed =
        static_cast<std::uint32_t>(column) * 0x9E3779B1u ^ static_cast<std::uint32_t>(row) * 0x85EBCA77u;
    mixed = (mixed ^ (mixed >> 15)) * 0x2C1B3C6Du;
    mixed = (mixed ^ (mixed >> 12)) * 0x297A2D39u;
    const Vec2 direction = Directions[mixed >> 29];
    return direction.x * x + direction.y * y;
}

float Fade(float t) { return t * t * t * (t * (t * 6.0f - 15.0f) + 10.0f); }
} // namespace

float Noise::Perlin(float x, float y) {
    const float left = std::floor(x), bottom = std::floor(y);
    const auto column = static_cast<std::int64_t>(left), row = static_cast<std::int64_t>(bottom);
    const float right = x - left, up = y - bottom;
    const float low = Lerp(Slope(column, row, right, up), Slope(column + 1, row, right - 1, up), Fade(right));
    const float high =
        Lerp(Slope(column, row + 1, right, up - 1), Slope(column + 1, row + 1, right - 1, up - 1), Fade(right));
    constexpr float Highest = 0.70710678f; // in the middle of a cell whose slopes all rise toward it
    return Clamp01(0.5f + 0.5f * Lerp(low, high, Fade(up)) / Highest);
}
