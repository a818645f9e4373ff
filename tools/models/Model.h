#pragma once

#include "engine/base/Math.h"

#include <cstdint>
#include <string>
#include <vector>

// A 3D model for the game: vertices with normals and colours, and triangles that are clockwise when seen from outside.
struct Model {
    struct Corner {
        Vec3 Position, Normal, Paint;
        float Material = 1; // hats and accessories: what the surface is made of, see SoftShapes.h
    };
    std::string Name;     // starts with the model's group in the art library: "Rocks_Flat"
    bool IsStone = false; // false for plants, which sway in the wind
    std::vector<Corner> Corners;
    std::vector<std::uint32_t> Triangles;

    std::uint32_t Add(Vec3 position, Vec3 normal, Vec3 paint);
    void Triangle(std::uint32_t a, std::uint32_t b, std::uint32_t c) { Triangles.insert(Triangles.end(), {a, b, c}); }
    // Adds a triangle that is visible from the side its normals point to.
    void Facing(std::uint32_t a, std::uint32_t b, std::uint32_t c);
    void BothSides(std::uint32_t a, std::uint32_t b, std::uint32_t c);
    // Calculates the normals from the triangles, which makes the surface look smooth.
    void Smooth();
};
