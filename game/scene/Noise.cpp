#include "game/scene/Noise.h"

#include "game/look/Shapes.h"

#include <algorithm>
#include <vector>

using Shapes::Floor;

namespace {
// Corners of one layer's cells, seen from a height between two rows of them.
struct CornerRow {
    int Seed, Period;
    int Low, High; // rows
    float Up;      // share of the way from the lower one to the upper one

    CornerRow(float y, int seed, int period) : Seed(seed), Period(period) {
        const float floor = Floor(y);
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

// Calls the function with the scale, weight, seed and period of every octave. Returns the sum of weights.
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

float Noise::Value(float x, float y, int seed, int period) {
    const CornerRow corners(y, seed, period);
    const float left = Floor(x);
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
    std::vector<float> values; // of the corners from the lowest place to the highest
    std::vector<int> columns(xs.size());
    std::vector<float> shares(xs.size()); // of the way to the next column
    const float total = ForOctaves(octaves, seed, period, [&](float scale, float weight, int layer, int repeat) {
        const CornerRow corners(y * scale, layer, repeat);
        const int first = static_cast<int>(Floor(*low * scale)), last = static_cast<int>(Floor(*high * scale)) + 1;
        values.clear();
        for (int column = first; column <= last; ++column) values.push_back(corners.At(column));
        for (std::size_t place = 0; place < xs.size(); ++place) {
            const float x = xs[place] * scale, left = Floor(x);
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
