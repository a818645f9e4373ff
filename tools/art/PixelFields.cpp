#include "tools/art/PixelFields.h"

#include <algorithm>

DistanceField::DistanceField(const PixelField& coverage, int width) : size(width), distances(coverage.size()) {
    constexpr int None = 1 << 14;
    const auto index = [&](int x, int y) { return static_cast<std::size_t>(y * size + x); };
    // Finds the nearest covered pixel in each pixel's row.
    std::vector<int> inRow(coverage.size());
    for (int y = 0; y < size; ++y) {
        for (int x = 0, last = -None; x < size; ++x) inRow[index(x, y)] = last = coverage[index(x, y)] > 0 ? x : last;
        for (int x = size - 1, last = None; x >= 0; --x) {
            if (coverage[index(x, y)] > 0) last = x;
            if (last - x < x - inRow[index(x, y)]) inRow[index(x, y)] = last;
        }
    }

    // Then combines the rows, column by column. The squared distance to a row's nearest covered pixel forms a parabola
    // along the column, and the lowest parabola belongs to the nearest pixel of all. Only parabolas that are the lowest
    // somewhere are kept.
    struct Valley {
        int Row;
        float From; // the first position where it is the lowest
    };
    std::vector<Valley> valleys;
    for (int x = 0; x < size; ++x) {
        const auto height = [&](int y) {
            const auto off = static_cast<float>(inRow[index(x, y)] - x), row = static_cast<float>(y);
            return off * off + row * row;
        };
        valleys.clear();
        for (int y = 0; y < size; ++y) {
            float from = -None;
            while (!valleys.empty()) {
                const Valley& last = valleys.back();
                from = (height(y) - height(last.Row)) / static_cast<float>(2 * (y - last.Row));
                if (from > last.From) break;
                valleys.pop_back();
                from = -None;
            }
            valleys.push_back({y, from});
        }
        auto valley = valleys.begin();
        for (int y = 0; y < size; ++y) {
            while (valley + 1 != valleys.end() && valley[1].From < static_cast<float>(y)) ++valley;
            // Coverage moves the outline within a pixel, so a pixel in a nearby row may be slightly nearer.
            float& distance = distances[index(x, y)] = None;
            for (int row = std::max(valley->Row - 5, 0); row <= std::min(valley->Row + 5, size - 1); ++row)
                if (const int nearest = inRow[index(x, row)]; nearest >= 0 && nearest < size)
                    distance = std::min(distance,
                                        glm::length(Vec2(nearest - x, row - y)) + 0.5f - coverage[index(nearest, row)]);
        }
    }
}

float DistanceField::operator()(Vec2 point) const {
    const auto whole = [&](float value) { return std::clamp(static_cast<int>(value), 0, size - 1); };
    return distances[static_cast<std::size_t>(whole(point.y) * size + whole(point.x))];
}

// The heights are found like temperatures: heat is produced everywhere inside the shape and escapes through its
// outline, until nothing changes any more.
Cushion::Cushion(const PixelField& coverage, int width, float rise)
    : size(width), reach(rise / 2.2f), heights(coverage) {
    Int2 low(size), high(0);
    for (int y = 1; y + 1 < size; ++y)
        for (int x = 1; x + 1 < size; ++x)
            if (coverage[static_cast<std::size_t>(y * size + x)] > 0) {
                low = glm::min(low, Int2(x, y));
                high = glm::max(high, Int2(x, y));
            }
    // Overshooting in each round reaches the result sooner. The last rounds don't overshoot, to smooth out the ripples.
    const float spread = reach * reach;
    const int quick = 40 + static_cast<int>(6 * reach), calm = 12;
    for (int round = 0; round < quick + calm; ++round) {
        const float haste = round < quick ? 2 / (1 + 0.7f / reach) : 1;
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
}

float Cushion::At(int x, int y) const {
    return heights[static_cast<std::size_t>(std::clamp(y, 0, size - 1) * size + std::clamp(x, 0, size - 1))];
}

Vec2 Cushion::Lean(int x, int y) const {
    const Vec2 lean = Vec2(At(x - 1, y) - At(x + 1, y), At(x, y - 1) - At(x, y + 1)) * (0.5f * reach);
    return lean / std::max(1.0f, glm::length(lean));
}
