#pragma once

#include "engine/base/Math.h"

#include <cstdint>
#include <span>

// Noise without state: the same place and seed give the same value on every device.
namespace Noise {
constexpr std::int32_t Hash(std::int32_t x, std::int32_t y, std::int32_t seed) {
    const std::uint32_t sum = static_cast<std::uint32_t>(x) * 374761393u + static_cast<std::uint32_t>(y) * 668265263u
                              + static_cast<std::uint32_t>(seed) * 1013904223u;
    const auto first = static_cast<std::int32_t>(sum);
    const auto mixed = static_cast<std::int32_t>(static_cast<std::uint32_t>(first ^ (first >> 13)) * 1274126177u);
    return mixed ^ (mixed >> 16);
}
// Random number from 0 to 1, both included.
constexpr float Hash01(std::int32_t x, std::int32_t y, std::int32_t seed) {
    return static_cast<float>(Hash(x, y, seed) & 0xffffff) / 16777215.0f;
}

constexpr float Smooth(float share) { return share * share * (3.0f - 2.0f * share); }
// Wraps a value into the range 0 to period - 1, also when it is negative.
constexpr int Wrap(int value, int period) {
    const int rest = value % period;
    return rest < 0 ? rest + period : rest;
}

// Gradient noise from 0 to 1. It is 0.5 wherever both coordinates are whole numbers.
float Perlin(float x, float y);

// Value noise from 0 to 1. With a period, the pattern repeats after that many units in both directions.
float Value(float x, float y, int seed, int period = 0);
// Fractal noise: several octaves of Value, each half as large and half as strong as the one before.
float Fbm(float x, float y, int octaves, int seed, int period = 0);
// Fbm for a row of places with the same y. Places in the same noise cell are cheap.
void FbmRow(std::span<const float> xs, float y, int octaves, int seed, int period, std::span<float> into);

// Fractal noise laid over a surface.
struct Layer {
    float Scale; // noise cells per unit of the surface
    Vec2 Offset; // shift of the noise, in cells
    int Octaves;
    int Seed;
    int Period = 0; // the noise repeats after this many cells; 0: never

    float At(Vec2 place) const;
    void Row(std::span<const float> xs, float y, std::span<float> into) const;
};
} // namespace Noise
