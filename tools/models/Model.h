#pragma once

#include "engine/base/Math.h"

#include <cstdint>
#include <string>
#include <vector>

// What the game loads: corners with normals and colours, and triangles that run clockwise seen from outside.
struct Model {
    struct Corner {
        Vec3 Position, Normal, Paint;
        float Material = 1; // what a worn thing is made of there
    };
    std::string Name;     // begins with its list in the library: "Rocks_Flat"
    bool IsStone = false; // or a plant, which the wind moves
    std::vector<Corner> Corners;
    std::vector<std::uint32_t> Triangles;

    std::uint32_t Add(Vec3 position, Vec3 normal, Vec3 paint);
    void Triangle(std::uint32_t a, std::uint32_t b, std::uint32_t c) { Triangles.insert(Triangles.end(), {a, b, c}); }
    // Turned so that it is seen from the side where its normals point.
    void Facing(std::uint32_t a, std::uint32_t b, std::uint32_t c);
    void BothSides(std::uint32_t a, std::uint32_t b, std::uint32_t c);
    // Normals from the triangles; a net of corners then reads as one smooth stone.
    void Smooth();
};
