#pragma once

#include <cstdint>
#include <vector>

// Turns a coverage bitmap into distances to the edge of what it covers, exactly and in two passes.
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
    // For every line of `count` squared distances with this step, those at the middles of Detail.
    void Spread(const float* line, int count, int step, float* result, int resultStep);

    std::vector<float> outside, inside, columnsOut, columnsIn, rowOut, rowIn;
    std::vector<int> places;
    std::vector<float> borders, heights;
};
