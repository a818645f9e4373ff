#pragma once

#include "engine/base/Math.h"

#include <array>
#include <cstdint>
#include <vector>

class Mesh;

// The shape that all creatures share. Each point is stored relative to the outline and to the height, so that it moves
// along when they deform. The shape is taken from a model in the resources, or is a simple dome.
struct JellyTemplate {
    static constexpr std::size_t RingCount = 9, RimCount = 48;
    static constexpr float TopHeight = 0.9f;
    // Heights of the surface rings at rest, from the ground up.
    static constexpr std::array<float, RingCount> RingHeights{0,     0.05f, 0.15f, 0.29f, 0.44f,
                                                              0.59f, 0.72f, 0.82f, 0.88f};

    struct Point {
        float Azimuth; // angle from 0 to RimCount, from +x toward +z
        float Out;     // distance from the centre, as a fraction of the outline's radius
        float Height;  // height from 0 to TopHeight
    };
    std::vector<Point> Points;
    std::vector<Vec3> Rest; // positions of the points at rest, for a body with radius 1
    std::vector<std::uint32_t> Triangles;
    std::array<float, RingCount> Profile{}; // radius of each ring, as a fraction of the body's
    float HeightRatio = 1;                  // height of a body with radius 1, divided by TopHeight

    // The model from the resources, or the dome if there is none.
    static const JellyTemplate& Shared();
    static JellyTemplate FromMesh(const Mesh& mesh);
    static JellyTemplate Dome();
    static void ResetStatics();
};
