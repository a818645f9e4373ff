#include "engine/text/DistanceField.h"

#include <algorithm>
#include <cmath>

namespace {
constexpr int Middle = DistanceField::Detail / 2;

// Distance of the edge from a pixel's centre, given the edge's normal and the fraction of the pixel that is covered.
// Positive when less than half is covered.
float EdgeOffset(Vec2 direction, float covered) {
    const float wide = std::max(std::abs(direction.x), std::abs(direction.y));
    const float narrow = std::min(std::abs(direction.x), std::abs(direction.y));
    // Fraction of the pixel that is covered when the edge runs through a corner.
    const float corner = 0.5f * narrow / wide;
    const float less = std::min(covered, 1 - covered);
    const float offset =
        less < corner ? 0.5f * (wide + narrow) - std::sqrt(2 * wide * narrow * less) : (0.5f - less) * wide;
    return covered < 0.5f ? offset : -offset;
}
} // namespace

void DistanceField::FindEdges(const std::uint8_t* coverage, int wide, int high) {
    edges.clear();
    edgeOf.assign(static_cast<std::size_t>(wide) * high, -1);
    for (int row = 1; row + 1 < high; ++row)
        for (int column = 1; column + 1 < wide; ++column) {
            const std::uint8_t* at = coverage + static_cast<std::size_t>(row) * wide + column;
            if (*at == 0 || (*at == 255 && at[-1] && at[1] && at[-wide] && at[wide])) continue;
            constexpr float Side = 1.41421356f;
            const auto slope = [&](int ahead, int aside) {
                return static_cast<float>(at[ahead + aside] + at[ahead - aside] - at[-ahead + aside]
                                          - at[-ahead - aside])
                       + Side * static_cast<float>(at[ahead] - at[-ahead]);
            };
            const Vec2 gradient(slope(1, wide), slope(wide, 1));
            const float length = glm::length(gradient);
            const Vec2 inward = length > 0 ? gradient / length : Vec2(0, 1);
            const float offset = EdgeOffset(inward, static_cast<float>(*at) / 255.0f);
            edgeOf[at - coverage] = static_cast<int>(edges.size());
            edges.push_back({Vec2(column, row) + inward * offset, inward});
        }
}

void DistanceField::FindNearestRows(int wide, int high, int height) {
    nearestRows.assign(static_cast<std::size_t>(wide) * height, -1);
    for (int column = 0; column < wide; ++column) {
        int before = -1, after = -1; // the column's nearest edges before and after the row
        const auto next = [&](int row) {
            while (row < high && edgeOf[static_cast<std::size_t>(row) * wide + column] < 0) ++row;
            return row;
        };
        after = next(0);
        for (int row = 0; row < height; ++row) {
            const int middle = row * Detail + Middle;
            while (after < high && after <= middle) {
                before = after;
                after = next(after + 1);
            }
            const bool up = after < high && (before < 0 || after - middle < middle - before);
            nearestRows[static_cast<std::size_t>(row) * wide + column] = up ? after : before;
        }
    }
}

// Finds the column with the nearest edge for each part of a row. Each column has a parabola of squared distances; the
// lowest parabola wins.
void DistanceField::FindNearestColumns(const int* rows, int wide, int middle) {
    places.clear();
    heights.clear();
    borders.clear();
    for (int column = 0; column < wide; ++column) {
        if (rows[column] < 0) continue;
        const auto away = static_cast<float>(rows[column] - middle), across = static_cast<float>(column);
        const float height = away * away + across * across;
        float border = -1e9f;
        while (!places.empty()) {
            border = (height - heights.back()) / static_cast<float>(2 * (column - places.back()));
            if (border > borders.back()) break;
            places.pop_back();
            heights.pop_back();
            borders.pop_back();
            border = -1e9f;
        }
        places.push_back(column);
        heights.push_back(height);
        borders.push_back(border);
    }
}

void DistanceField::Make(const std::uint8_t* coverage, int width, int height, float reach, float grow,
                         std::uint8_t* distances) {
    const int wide = width * Detail, high = height * Detail;
    FindEdges(coverage, wide, high);
    FindNearestRows(wide, high, height);
    for (int row = 0; row < height; ++row) {
        const int middle = row * Detail + Middle;
        const int* rows = &nearestRows[static_cast<std::size_t>(row) * wide];
        FindNearestColumns(rows, wide, middle);
        std::size_t nearest = 0;
        for (int column = 0; column < width; ++column) {
            const Vec2 place(column * Detail + Middle, middle);
            float distance = 1e9f;
            if (!places.empty()) {
                while (nearest + 1 < places.size() && borders[nearest + 1] < place.x) ++nearest;
                const int from = places[nearest];
                const Edge& edge = edges[edgeOf[static_cast<std::size_t>(rows[from]) * wide + from]];
                // A piece of outline is about a pixel long: measure the distance to a line, not to a point.
                const Vec2 way = place - edge.Place;
                const float along = std::abs(way.x * edge.Inward.y - way.y * edge.Inward.x);
                distance = std::hypot(glm::dot(way, edge.Inward), std::max(0.0f, along - 0.5f)) / Detail;
            }
            const bool inside = coverage[static_cast<std::size_t>(middle) * wide + column * Detail + Middle] >= 128;
            const float value = 0.5f + ((inside ? distance : -distance) + grow) * 0.5f / reach;
            *distances++ = static_cast<std::uint8_t>(Clamp01(value) * 255.0f + 0.5f);
        }
    }
}
