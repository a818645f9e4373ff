#pragma once

#include "engine/base/Color.h"
#include "engine/base/Math.h"

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

class Mesh;

// Builds a mesh of flat, coloured shapes in the x-y plane: markers, rings, outlines. A feather is a soft edge, a band
// that fades to transparent; RenderKit::FeatherWidth returns its width. Angles are counter-clockwise from +x. To redraw
// a mesh every frame without allocating memory, keep the builder: Clear it, add shapes, and ApplyTo the same mesh.
class MeshBuilder {
public:
    static constexpr Vec2 CenterUv{0.5f, 0.5f}; // texture coordinates for shapes without a texture

    MeshBuilder();

    std::vector<Vec3> Vertices;
    std::vector<Color> Colors;
    std::vector<Vec2> Uvs;
    std::vector<std::uint32_t> Triangles;

    void Clear();
    std::uint32_t AddVertex(Vec2 position, Color color, Vec2 uv = CenterUv);
    void AddTriangle(std::uint32_t a, std::uint32_t b, std::uint32_t c);
    void AddQuadIndices(std::uint32_t a, std::uint32_t b, std::uint32_t c, std::uint32_t d);

    // Adds a filled ellipse whose colour blends from the centre to the rim. Rotation in radians.
    void AddDisk(Vec2 center, Vec2 radii, Color inner, Color outer, int segments, float feather, float rotation = 0);
    // Adds a ring around the centre with a feather on both edges.
    void AddRing(Vec2 center, float innerRadius, float outerRadius, Color inner, Color outer, int segments,
                 float feather);
    // Adds a part of a ring between two angles in degrees, with or without rounded ends.
    void AddArc(Vec2 center, float radius, float thickness, float fromDegrees, float toDegrees, Color color,
                int segments, bool roundCaps);
    // Adds a slice of a disc.
    void AddSector(Vec2 center, float radius, float fromDegrees, float toDegrees, Color color, int segments);
    void AddLine(Vec2 a, Vec2 b, float width, Color color);
    // Adds a rectangle, the only shape that shows a whole texture.
    void AddQuad(Vec2 center, Vec2 halfSize, Color color);

    // Replaces everything in a mesh with the shapes added so far.
    void ApplyTo(Mesh& mesh) const;
    std::unique_ptr<Mesh> ToMesh(std::string name) const;

    static Vec2 Dir(float radians);
    static Vec2 Rotate(Vec2 vector, float cosine, float sine);
    static Vec2 DiskUv(Vec2 direction) { return direction * 0.5f + 0.5f; }
};
