#include "engine/text/DistanceField.h"

#include <algorithm>
#include <cmath>

namespace {
constexpr float Far = 1e12f;
}

// The lower envelope of the parabolas that stand on every pixel.
void DistanceField::Spread(const float* line, int count, int step, float* result, int resultStep) {
    int last = -1;
    for (int place = 0; place < count; ++place) {
        const float height = line[static_cast<std::ptrdiff_t>(place) * step];
        if (height >= Far) continue;
        const float lifted = height + static_cast<float>(place) * static_cast<float>(place);
        float border = -Far;
        while (last >= 0) {
            border = (lifted - heights[last]) / static_cast<float>(2 * (place - places[last]));
            if (border > borders[last]) break;
            --last;
            border = -Far;
        }
        ++last;
        places[last] = place;
        heights[last] = lifted;
        borders[last] = border;
    }
    int nearest = 0;
    for (int place = Detail / 2; place < count; place += Detail, result += resultStep) {
        if (last < 0) {
            *result = Far;
            continue;
        }
        const auto at = static_cast<float>(place);
        while (nearest < last && borders[nearest + 1] < at) ++nearest;
        *result = heights[nearest] + at * (at - 2.0f * static_cast<float>(places[nearest]));
    }
}

void DistanceField::Make(const std::uint8_t* coverage, int width, int height, float reach, float grow,
                         std::uint8_t* distances) {
    const int wide = width * Detail, high = height * Detail;
    const std::size_t size = static_cast<std::size_t>(wide) * high;
    outside.resize(size);
    inside.resize(size);
    for (std::size_t pixel = 0; pixel < size; ++pixel) {
        const float covered = static_cast<float>(coverage[pixel]) / 255.0f;
        const float out = std::max(0.0f, 0.5f - covered), in = std::max(0.0f, covered - 0.5f);
        outside[pixel] = coverage[pixel] == 0 ? Far : out * out;
        inside[pixel] = coverage[pixel] == 255 ? Far : in * in;
    }
    const int longest = std::max(wide, high);
    places.resize(longest);
    borders.resize(longest);
    heights.resize(longest);
    columnsOut.resize(static_cast<std::size_t>(wide) * height);
    columnsIn.resize(columnsOut.size());
    for (int column = 0; column < wide; ++column) {
        Spread(&outside[column], high, wide, &columnsOut[column], wide);
        Spread(&inside[column], high, wide, &columnsIn[column], wide);
    }
    rowOut.resize(width);
    rowIn.resize(width);
    const float scale = 0.5f / (reach * Detail);
    for (int row = 0; row < height; ++row) {
        const std::size_t start = static_cast<std::size_t>(row) * wide;
        Spread(&columnsOut[start], wide, 1, rowOut.data(), 1);
        Spread(&columnsIn[start], wide, 1, rowIn.data(), 1);
        for (int column = 0; column < width; ++column) {
            const float depth = std::sqrt(std::max(0.0f, rowIn[column])) - std::sqrt(std::max(0.0f, rowOut[column]));
            const float value = 0.5f + (depth + grow * Detail) * scale;
            *distances++ = static_cast<std::uint8_t>(std::clamp(value, 0.0f, 1.0f) * 255.0f + 0.5f);
        }
    }
}
