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
// 0 to 1, both included.
constexpr float Hash01(std::int32_t x, std::int32_t y, std::int32_t seed) {
    return static_cast<float>(Hash(x, y, seed) & 0xffffff) / 16777215.0f;
}

constexpr float Smooth(float share) { return share * share * (3.0f - 2.0f * share); }
// 0 to period - 1, also below zero.
constexpr int Wrap(int value, int period) {
    const int rest = value % period;
    return rest < 0 ? rest + period : rest;
}

// Gradient noise, 0 to 1; 0.5 wherever both coordinates are whole.
float Perlin(float x, float y);

// Value noise, 0 to 1. With a period it repeats after so many units, to the right and up.
float Value(float x, float y, int seed, int period = 0);
// Several layers of it, each half as large and half as strong as the one before.
float Fbm(float x, float y, int octaves, int seed, int period = 0);
// The same at many places of one height. Neighbours that share a cell cost little.
void FbmRow(std::span<const float> xs, float y, int octaves, int seed, int period, std::span<float> into);

// Noise spread over a surface.
struct Layer {
    float Scale; // cells to a unit of the surface
    Vec2 Offset; // of the noise
    int Octaves;
    int Seed;
    int Period = 0; // in cells

    float At(Vec2 place) const;
    void Row(std::span<const float> xs, float y, std::span<float> into) const;
};
} // namespace Noise
