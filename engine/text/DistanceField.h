#pragma once

#include "engine/base/Math.h"

#include <cstdint>
#include <vector>

// Turns a smooth coverage bitmap into distances to the edge of what it covers.
// Keeps its working memory: one for each thread.
class DistanceField {
public:
    // How many pixels of coverage, on each axis, one pixel of distance is made from. Odd, so that its
    // middle is the middle of one of them.
    static constexpr int Detail = 3;

    // The bitmap is Detail times as large as the result. 0.5 lies on the edge, and values reach 0 and 1 at
    // `reach` pixels outside and inside. `grow` pixels are added to what is covered.
    void Make(const std::uint8_t* coverage, int width, int height, float reach, float grow, std::uint8_t* distances);

private:
    // A short piece of the outline, found within one pixel of the bitmap.
    struct Edge {
        Vec2 Place{0.0f};
        Vec2 Inward{0.0f}; // of length 1
    };
    void FindEdges(const std::uint8_t* coverage, int wide, int high);
    void FindNearestRows(int wide, int high, int height);
    void FindNearestColumns(const int* rows, int wide, int middle);

    std::vector<Edge> edges;
    std::vector<int> edgeOf;             // by pixel of the bitmap, -1 for none
    std::vector<int> nearestRows;        // in each column, for each row of the result; -1 for none
    std::vector<int> places;             // the columns whose edges are nearest to a part of the row
    std::vector<float> heights, borders; // and where those parts begin
};
