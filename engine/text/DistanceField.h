#pragma once

#include "engine/base/Math.h"

#include <cstdint>
#include <vector>

// Converts a smooth coverage bitmap into a signed distance field. Each thread needs its own, as it reuses memory.
class DistanceField {
public:
    // How many pixels of coverage make one pixel of distance, on each axis. Odd, so that their centres coincide.
    static constexpr int Detail = 3;

    // The coverage bitmap is Detail times as large as the result. In the result, 0.5 lies on the edge, and 0 and 1 are
    // reached `reach` pixels outside and inside. `grow` makes the shape bolder by this many pixels.
    void Make(const std::uint8_t* coverage, int width, int height, float reach, float grow, std::uint8_t* distances);

private:
    // A short piece of the outline, inside one pixel of the bitmap.
    struct Edge {
        Vec2 Place{0.0f};
        Vec2 Inward{0.0f}; // direction from the edge into the shape, as a unit vector
    };
    void FindEdges(const std::uint8_t* coverage, int wide, int high);
    void FindNearestRows(int wide, int high, int height);
    void FindNearestColumns(const int* rows, int wide, int middle);

    std::vector<Edge> edges;
    std::vector<int> edgeOf;      // index of the edge in each bitmap pixel, -1 for none
    std::vector<int> nearestRows; // in each column, the row of the edge nearest to each row of the result; -1 for none
    std::vector<int> places;      // the columns that hold the nearest edge for a part of the row
    std::vector<float> heights, borders; // heights of those columns' parabolas, and where those parts begin
};
