#include "game/scene/Noise.h"

#include <algorithm>
#include <cmath>
#include <vector>

namespace {
// A row of cells, and how far up in it the places lie.
struct CellRow {
    int Low, High; // rows of corners
    float Up;
    int Seed, Period;

    CellRow(float y, int seed, int period) : Seed(seed), Period(period) {
        const float floor = std::floor(y);
        Low = Wrapped(static_cast<int>(floor));
        High = Wrapped(static_cast<int>(floor) + 1);
        Up = Clamp01(Noise::Smooth(y - floor));
    }
    int Wrapped(int corner) const { return Period > 0 ? Noise::Wrap(corner, Period) : corner; }
    float LowAt(int column) const { return Noise::Hash01(Wrapped(column), Low, Seed); }
    float HighAt(int column) const { return Noise::Hash01(Wrapped(column), High, Seed); }
};

// One cell of the noise by its four corners.
struct Cell {
    float LowLeft, LowRight, HighLeft, HighRight;

    float At(float across, float up) const {
        const float share = Clamp01(Noise::Smooth(across));
        const float low = LowLeft + (LowRight - LowLeft) * share;
        const float high = HighLeft + (HighRight - HighLeft) * share;
        return low + (high - low) * up;
    }
};

void AddLayer(std::span<const float> xs, float scale, const CellRow& row, float weight, std::span<float> sums) {
    int column = 0;
    Cell cell{};
    bool known = false;
    for (std::size_t place = 0; place < xs.size();) {
        const float left = std::floor(xs[place] * scale);
        const int here = static_cast<int>(left);
        if (known && here == column + 1)
            cell = {cell.LowRight, row.LowAt(here + 1), cell.HighRight, row.HighAt(here + 1)};
        else
            cell = {row.LowAt(here), row.LowAt(here + 1), row.HighAt(here), row.HighAt(here + 1)};
        column = here;
        known = true;

        std::size_t end = place + 1;
        while (end < xs.size() && xs[end] * scale >= left && xs[end] * scale < left + 1.0f) ++end;
        for (; place < end; ++place) sums[place] += weight * cell.At(xs[place] * scale - left, row.Up);
    }
}
} // namespace

float Noise::Value(float x, float y, int seed, int period) {
    const CellRow row(y, seed, period);
    const float left = std::floor(x);
    const int column = static_cast<int>(left);
    const Cell cell{row.LowAt(column), row.LowAt(column + 1), row.HighAt(column), row.HighAt(column + 1)};
    return cell.At(x - left, row.Up);
}

float Noise::Fbm(float x, float y, int octaves, int seed, int period) {
    float result = 0;
    FbmRow({&x, 1}, y, octaves, seed, period, {&result, 1});
    return result;
}

void Noise::FbmRow(std::span<const float> xs, float y, int octaves, int seed, int period, std::span<float> into) {
    std::fill(into.begin(), into.end(), 0.0f);
    float total = 0, weight = 0.5f, scale = 1;
    for (int octave = 0; octave < octaves; ++octave) {
        AddLayer(xs, scale, CellRow(y * scale, seed, period), weight, into);
        total += weight;
        weight *= 0.5f;
        scale *= 2.0f;
        seed += 31;
        period *= 2;
    }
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
