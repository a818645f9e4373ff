#pragma once

#include "engine/base/Color.h"
#include "engine/base/Math.h"
#include "engine/base/Ref.h"

#include <cstdint>
#include <span>
#include <string>
#include <vector>

// Triangles in main memory. Seen from the front, the corners of a triangle run clockwise: in this left-handed world,
// cross(B - A, C - A) points at the viewer. The per-vertex lists are either as long as Positions or empty.
class Mesh final : public Referable {
public:
    explicit Mesh(std::string name) : name(std::move(name)) {}

    const std::string& Name() const { return name; }

    void Clear();
    void SetPositions(std::span<const Vec3> positions);
    void SetNormals(std::span<const Vec3> normals);
    void SetTangents(std::span<const Vec4> tangents);
    void SetColors(std::span<const Color> colors);
    void SetUvs(std::span<const Vec3> uvs);
    void SetUvs(std::span<const Vec2> uvs);
    // Each submesh is drawn with its own material. Triangles that refer to missing vertices are rejected.
    void SetSubmeshCount(int count);
    void SetTriangles(std::span<const std::uint32_t> indices, int submesh = 0);

    // For meshes that change every frame: write here, then call PositionsChanged. This allocates no memory.
    std::span<Vec3> WritePositions() { return positions; }
    std::span<Vec3> WriteNormals() { return normals; }
    void PositionsChanged() { ++shapeVersion; }

    const std::vector<Vec3>& Positions() const { return positions; }
    const std::vector<Vec3>& Normals() const { return normals; }
    const std::vector<Vec4>& Tangents() const { return tangents; }
    const std::vector<Color>& Colors() const { return colors; }
    const std::vector<Vec3>& Uvs() const { return uvs; }
    int SubmeshCount() const { return static_cast<int>(submeshes.size()); }
    const std::vector<std::uint32_t>& Triangles(int submesh = 0) const;

    // Computes the normals from the triangles. Larger triangles have more influence.
    void RecalculateNormals();
    void RecalculateBounds();
    const Bounds& LocalBounds() const { return bounds; }
    void SetBounds(const Bounds& given) { bounds = given; }

    // For the renderer: which copy it has, and what changed since. ShapeVersion counts changes of positions and
    // normals, LayoutVersion all other changes.
    struct Copy {
        std::uint32_t Slot = 0, ShapeVersion = 0, LayoutVersion = 0;
    };
    Copy& RendererCopy() const { return copy; }
    std::uint32_t ShapeVersion() const { return shapeVersion; }
    std::uint32_t LayoutVersion() const { return layoutVersion; }

private:
    std::string name;
    std::vector<Vec3> positions, normals, uvs;
    std::vector<Vec4> tangents;
    std::vector<Color> colors;
    std::vector<std::vector<std::uint32_t>> submeshes{1};
    Bounds bounds;
    std::uint32_t shapeVersion = 1, layoutVersion = 1;
    mutable Copy copy;
};
