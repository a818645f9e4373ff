#include "tools/art/PixelFields.h"

#include <algorithm>

namespace {
constexpr float Far = 1e9f; // squared pixels

// Squared distances to the nearest pixel in a line, on top of what each pixel already has.
class Spreading {
public:
    explicit Spreading(int length) : values(static_cast<std::size_t>(length)), valleys(values.size()) {}

    void Run(float* first, int step) {
        const int length = static_cast<int>(values.size());
        for (int at = 0; at < length; ++at) values[static_cast<std::size_t>(at)] = first[at * step];
        // Each pixel stands for a parabola around it. Only those count that are the lowest somewhere.
        int count = 0;
        for (int at = 0; at < length; ++at) {
            float from = 0;
            while (count > 0
                   && (from = Meeting(valleys[static_cast<std::size_t>(count) - 1].Bottom, at))
                          <= valleys[static_cast<std::size_t>(count) - 1].From)
                --count;
            valleys[static_cast<std::size_t>(count)] = {at, count == 0 ? -Far : from};
            ++count;
        }
        const Valley* valley = valleys.data();
        for (int at = 0; at < length; ++at) {
            while (valley + 1 < valleys.data() + count && valley[1].From < static_cast<float>(at)) ++valley;
            const auto off = static_cast<float>(at - valley->Bottom);
            first[at * step] = off * off + values[static_cast<std::size_t>(valley->Bottom)];
        }
    }

private:
    struct Valley {
        int Bottom;
        float From; // where it begins to be the lowest
    };
    float Meeting(int left, int right) const {
        const auto height = [&](int at) { return values[static_cast<std::size_t>(at)] + static_cast<float>(at * at); };
        return (height(right) - height(left)) / static_cast<float>(2 * (right - left));
    }

    PixelField values;
    std::vector<Valley> valleys;
};

void Spread(PixelField& squares, int size) {
    Spreading line(size);
    for (int row = 0; row < size; ++row) line.Run(&squares[static_cast<std::size_t>(row * size)], 1);
    for (int column = 0; column < size; ++column) line.Run(&squares[static_cast<std::size_t>(column)], size);
}
} // namespace

DistanceField::DistanceField(const PixelField& coverage, int width) : size(width), distances(coverage) {
    PixelField inside = coverage;
    for (float& share : distances)
        share = share <= 0 ? Far : std::max(0.5f - share, 0.0f) * std::max(0.5f - share, 0.0f);
    for (float& share : inside) share = share >= 1 ? Far : std::max(share - 0.5f, 0.0f) * std::max(share - 0.5f, 0.0f);
    Spread(distances, size);
    Spread(inside, size);
    for (std::size_t pixel = 0; pixel < distances.size(); ++pixel)
        distances[pixel] = std::sqrt(distances[pixel]) - std::sqrt(inside[pixel]);
}

float DistanceField::operator()(Vec2 point) const {
    const auto whole = [&](float value) { return std::clamp(static_cast<int>(value), 0, size - 1); };
    return distances[static_cast<std::size_t>(whole(point.y) * size + whole(point.x))];
}

// Heat that is made everywhere inside and leaves through the outline settles into this shape.
Cushion::Cushion(const PixelField& coverage, int width, float rise)
    : size(width), reach(rise / 2.2f), heights(coverage.size()) {
    Int2 low(size), high(0);
    for (int y = 1; y + 1 < size; ++y)
        for (int x = 1; x + 1 < size; ++x)
            if (coverage[static_cast<std::size_t>(y * size + x)] > 0) {
                low = glm::min(low, Int2(x, y));
                high = glm::max(high, Int2(x, y));
            }
    const float spread = reach * reach, haste = 2 / (1 + 0.7f / reach);
    const int rounds = 20 + static_cast<int>(3 * reach);
    for (int round = 0; round < rounds; ++round)
        for (int y = low.y; y <= high.y; ++y)
            for (int x = low.x; x <= high.x; ++x) {
                const std::size_t pixel = static_cast<std::size_t>(y * size + x);
                const float share = coverage[pixel];
                if (share <= 0) continue;
                const float around = heights[pixel - 1] + heights[pixel + 1]
                                     + heights[pixel - static_cast<std::size_t>(size)]
                                     + heights[pixel + static_cast<std::size_t>(size)];
                const float settled = share * (spread * around + 1) / (4 * spread + 1);
                heights[pixel] += haste * (settled - heights[pixel]);
            }
}

float Cushion::At(int x, int y) const {
    return heights[static_cast<std::size_t>(std::clamp(y, 0, size - 1) * size + std::clamp(x, 0, size - 1))];
}

Vec2 Cushion::Lean(int x, int y) const {
    const Vec2 lean = Vec2(At(x - 1, y) - At(x + 1, y), At(x, y - 1) - At(x, y + 1)) * (0.5f * reach);
    return lean / std::max(1.0f, glm::length(lean));
}
