#pragma once

#include <algorithm>
#include <cstdint>
#include <filesystem>
#include <random>
#include <vector>

constexpr int Rate = 48000; // samples a second, for each channel
constexpr double Turn = 6.283185307179586;

using Wave = std::vector<float>; // one channel, unless someone says otherwise

// The same numbers on every machine.
class Chance {
public:
    explicit Chance(std::uint32_t seed) : source(seed) {}
    double Between(double low, double high) { return low + (high - low) * source() / 4294967295.0; }
    double Noise() { return Between(-1, 1); }
    double Bell() { return (Noise() + Noise() + Noise()) / 1.7; } // mostly near 0, never beyond 1.8

private:
    std::mt19937 source;
};

// Lets through what lies below, above or around a frequency, which may move all the time.
class StateFilter {
public:
    struct Parts {
        double Low, Band, High;
    };
    Parts Step(double input, double hertz, double sharpness); // 0.7 has no bump

private:
    double first = 0, second = 0;
};

// Adds one wave to another that grows as needed.
void Add(Wave& into, const Wave& wave, double seconds, double volume);
float Peak(const Wave& wave);
// Turns down what would pass the ceiling, a little before it comes. A loop's end looks ahead to its beginning.
void Limit(Wave& wave, int channels, float ceiling, bool loops);
// A small room with soft walls; seconds until its sound is gone.
Wave Room(const Wave& wave, double seconds);

// Ogg Vorbis; quality from 0 to 1. Throws what went wrong.
void WriteOgg(const std::filesystem::path& file, const Wave& wave, int channels, double quality);
