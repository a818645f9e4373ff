#pragma once

#include <algorithm>
#include <cstdint>
#include <filesystem>
#include <random>
#include <vector>

constexpr int Rate = 48000; // samples per second and channel
constexpr double Turn = 6.283185307179586;

using Wave = std::vector<float>; // one channel, unless stated otherwise

// Random numbers that are the same on every machine.
class Chance {
public:
    explicit Chance(std::uint32_t seed) : source(seed) {}
    double Between(double low, double high) { return low + (high - low) * source() / 4294967295.0; }
    double Noise() { return Between(-1, 1); }
    double Bell() { return (Noise() + Noise() + Noise()) / 1.7; } // mostly near 0, never beyond 1.8

private:
    std::mt19937 source;
};

// Splits a sound into the parts below, around and above a frequency, which may change at any time.
class StateFilter {
public:
    struct Parts {
        double Low, Band, High;
    };
    Parts Step(double input, double hertz, double sharpness); // at a sharpness of 0.7, no frequency is boosted

private:
    double first = 0, second = 0;
};

// Adds one wave to another that grows as needed.
void Add(Wave& into, const Wave& wave, double seconds, double volume);
float Peak(const Wave& wave);
// Lowers the volume shortly before peaks that would exceed the ceiling. If the wave loops, its end also prepares for
// peaks at its beginning.
void Limit(Wave& wave, int channels, float ceiling, bool loops);
// The reverb of a small room with soft walls, without the original sound. It fades out within `seconds`.
Wave Room(const Wave& wave, double seconds);

// Writes an Ogg Vorbis file, with a quality from 0 to 1. Throws on errors.
void WriteOgg(const std::filesystem::path& file, const Wave& wave, int channels, double quality);
