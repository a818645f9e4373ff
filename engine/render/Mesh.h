#pragma once

#include "engine/base/Color.h"
#include "engine/base/Math.h"
#include "engine/base/Ref.h"

#include <cstdint>
#include <span>
#include <string>
#include <vector>

// Triangles that live on the processor. Seen from outside, the corners of a triangle run clockwise:
// cross(B - A, C - A) points at the viewer in this left-handed world.
// The per-vertex lists are as long as Positions, or empty.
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
    // Submeshes are drawn with the renderer's materials in order. Indices beyond the vertices are refused.
    void SetSubmeshCount(int count);
    void SetTriangles(std::span<const std::uint32_t> indices, int submesh = 0);

    // For meshes that move: write here every frame, then tell it. No new memory.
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

    // From the triangles, weighted by area.
    void RecalculateNormals();
    void RecalculateBounds();
    const Bounds& LocalBounds() const { return bounds; }
    void SetBounds(const Bounds& given) { bounds = given; }

    // For the renderer: its copy, and whether positions and normals, or anything else, changed since.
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
