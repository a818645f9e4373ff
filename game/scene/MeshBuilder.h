#pragma once

#include "engine/base/Color.h"
#include "engine/base/Math.h"

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

class Mesh;

// Collects flat, coloured shapes in its own x-y plane: markers, rings, outlines. Soft edges are feathers, bands
// whose outer rim is clear; RenderKit::FeatherWidth tells how wide they must be. Angles turn counter-clockwise
// from +x. One builder serves for many frames: Clear, add, ApplyTo the same mesh, and no memory is taken.
class MeshBuilder {
public:
    static constexpr Vec2 CenterUv{0.5f, 0.5f}; // of what needs no place in a texture

    MeshBuilder();

    std::vector<Vec3> Vertices;
    std::vector<Color> Colors;
    std::vector<Vec2> Uvs;
    std::vector<std::uint32_t> Triangles;

    void Clear();
    std::uint32_t AddVertex(Vec2 position, Color color, Vec2 uv = CenterUv);
    void AddTriangle(std::uint32_t a, std::uint32_t b, std::uint32_t c);
    void AddQuadIndices(std::uint32_t a, std::uint32_t b, std::uint32_t c, std::uint32_t d);

    // A filled ellipse, from the colour at its middle to that at its rim. Rotation in radians.
    void AddDisk(Vec2 center, Vec2 radii, Color inner, Color outer, int segments, float feather, float rotation = 0);
    // A band around the center with a feather on both sides.
    void AddRing(Vec2 center, float innerRadius, float outerRadius, Color inner, Color outer, int segments,
                 float feather);
    // Part of a ring, from one angle to the other in degrees, with rounded ends when asked for.
    void AddArc(Vec2 center, float radius, float thickness, float fromDegrees, float toDegrees, Color color,
                int segments, bool roundCaps);
    // A slice of a disc.
    void AddSector(Vec2 center, float radius, float fromDegrees, float toDegrees, Color color, int segments);
    void AddLine(Vec2 a, Vec2 b, float width, Color color);
    void AddQuad(Vec2 center, Vec2 halfSize, Color color); // the only one that shows a texture whole

    // The mesh then holds these triangles and nothing else.
    void ApplyTo(Mesh& mesh) const;
    std::unique_ptr<Mesh> ToMesh(std::string name) const;

    static Vec2 Dir(float radians);
    static Vec2 Rotate(Vec2 vector, float cosine, float sine);
    static Vec2 DiskUv(Vec2 direction) { return direction * 0.5f + 0.5f; }
};
