#pragma once

#include "engine/base/Math.h"

#include <array>
#include <cstdint>
#include <vector>

class Mesh;

// The shape that all creatures share: points over an outline, which bends, at heights, which are squashed. It comes
// from a model that ships, or is a plain dome.
struct JellyTemplate {
    static constexpr std::size_t RingCount = 9, RimCount = 48;
    static constexpr float TopHeight = 0.9f;
    // Where a surface point of so many rings lies, at rest, from the ground up.
    static constexpr std::array<float, RingCount> RingHeights{0,     0.05f, 0.15f, 0.29f, 0.44f,
                                                              0.59f, 0.72f, 0.82f, 0.88f};

    struct Point {
        float Azimuth; // 0 to RimCount, from +x toward +z
        float Out;     // share of the outline's radius
        float Height;  // 0 to TopHeight
    };
    std::vector<Point> Points;
    std::vector<Vec3> Rest; // the same in space, of radius 1
    std::vector<std::uint32_t> Triangles;
    std::array<float, RingCount> Profile{}; // share of the radius at each ring
    float HeightRatio = 1;                  // of a body of radius 1 whose TopHeight were 1

    // The shipped one if there is one.
    static const JellyTemplate& Shared();
    static JellyTemplate FromMesh(const Mesh& mesh);
    static JellyTemplate Dome();
    static void ResetStatics();
};
