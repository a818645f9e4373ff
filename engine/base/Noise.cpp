#include "engine/base/Noise.h"

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <vector>

namespace {
// Dot product of a grid corner's gradient with the way from the corner to the point.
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

// The corner values of one octave at a given height, which lies between two rows of the grid.
struct CornerRow {
    int Seed, Period;
    int Low, High; // the grid rows below and above this height
    float Up;      // fraction of the way from the lower row to the upper one

    CornerRow(float y, int seed, int period) : Seed(seed), Period(period) {
        const float floor = FastFloor(y);
        Low = Wrapped(static_cast<int>(floor));
        High = Wrapped(static_cast<int>(floor) + 1);
        Up = Noise::Smooth(y - floor);
    }
    int Wrapped(int corner) const { return Period > 0 ? Noise::Wrap(corner, Period) : corner; }
    float At(int column) const {
        const int wrapped = Wrapped(column);
        const float low = Noise::Hash01(wrapped, Low, Seed);
        return low + (Noise::Hash01(wrapped, High, Seed) - low) * Up;
    }
};

float Between(float left, float right, float across) { return left + (right - left) * Noise::Smooth(across); }

// Calls the function `use` with the scale, weight, seed and period of every octave. Returns the sum of the weights.
template <class Use> float ForOctaves(int octaves, int seed, int period, const Use& use) {
    float total = 0, weight = 0.5f, scale = 1;
    for (int octave = 0; octave < octaves; ++octave) {
        use(scale, weight, seed, period);
        total += weight;
        weight *= 0.5f;
        scale *= 2;
        seed += 31;
        period *= 2;
    }
    return total;
}
} // namespace

float Noise::Perlin(float x, float y) {
    const float left = std::floor(x), bottom = std::floor(y);
    const auto column = static_cast<std::int64_t>(left), row = static_cast<std::int64_t>(bottom);
    const float right = x - left, up = y - bottom;
    const float low = Lerp(Slope(column, row, right, up), Slope(column + 1, row, right - 1, up), Fade(right));
    const float high =
        Lerp(Slope(column, row + 1, right, up - 1), Slope(column + 1, row + 1, right - 1, up - 1), Fade(right));
    // Largest noise value: in the middle of a cell, with all gradients pointing there.
    constexpr float Highest = 0.70710678f;
    return Clamp01(0.5f + 0.5f * Lerp(low, high, Fade(up)) / Highest);
}

float Noise::Value(float x, float y, int seed, int period) {
    const CornerRow corners(y, seed, period);
    const float left = FastFloor(x);
    return Between(corners.At(static_cast<int>(left)), corners.At(static_cast<int>(left) + 1), x - left);
}

float Noise::Fbm(float x, float y, int octaves, int seed, int period) {
    float sum = 0;
    const float total = ForOctaves(octaves, seed, period, [&](float scale, float weight, int layer, int repeat) {
        sum += weight * Value(x * scale, y * scale, layer, repeat);
    });
    return sum / total;
}

void Noise::FbmRow(std::span<const float> xs, float y, int octaves, int seed, int period, std::span<float> into) {
    std::fill(into.begin(), into.end(), 0.0f);
    const auto [low, high] = std::minmax_element(xs.begin(), xs.end());
    std::vector<float> values; // corner values from the leftmost place to the rightmost
    std::vector<int> columns(xs.size());
    std::vector<float> shares(xs.size()); // fraction of the way to the next column
    const float total = ForOctaves(octaves, seed, period, [&](float scale, float weight, int layer, int repeat) {
        const CornerRow corners(y * scale, layer, repeat);
        const int first = static_cast<int>(FastFloor(*low * scale)),
                  last = static_cast<int>(FastFloor(*high * scale)) + 1;
        values.clear();
        for (int column = first; column <= last; ++column) values.push_back(corners.At(column));
        for (std::size_t place = 0; place < xs.size(); ++place) {
            const float x = xs[place] * scale, left = FastFloor(x);
            columns[place] = static_cast<int>(left) - first;
            shares[place] = Smooth(x - left);
        }
        for (std::size_t place = 0; place < xs.size(); ++place) {
            const float* corner = &values[static_cast<std::size_t>(columns[place])];
            into[place] += weight * (corner[0] + (corner[1] - corner[0]) * shares[place]);
        }
    });
    for (float& sum : into) sum /= total;
}

float Noise::Layer::At(Vec2 place) const {
    const Vec2 cell = place * Scale + Offset;
    return Fbm(cell.x, cell.y, Octaves, Seed, Period);
}

void Noise::Layer::Row(std::span<const float> xs, float y, std::span<float> into) const {
    std::vector<float> cells(xs.size());
    std::transform(xs.begin(), xs.end(), cells.begin(), [&](float x) { return x * Scale + Offset.x; });
    FbmRow(cells, y * Scale + Offset.y, Octaves, Seed, Period, into);
}
