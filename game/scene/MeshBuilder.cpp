#include "game/scene/MeshBuilder.h"

#include "engine/render/Mesh.h"

#include <algorithm>
#include <cmath>

namespace {
Vec2 DirAt(float fromDegrees, float toDegrees, int step, int steps) {
    return MeshBuilder::Dir(
        Radians(Lerp(fromDegrees, toDegrees, static_cast<float>(step) / static_cast<float>(steps))));
}
} // namespace

MeshBuilder::MeshBuilder() {
    Vertices.reserve(256);
    Colors.reserve(256);
    Uvs.reserve(256);
    Triangles.reserve(768);
}

Vec2 MeshBuilder::Dir(float radians) { return {std::cos(radians), std::sin(radians)}; }

Vec2 MeshBuilder::Rotate(Vec2 vector, float cosine, float sine) {
    return {vector.x * cosine - vector.y * sine, vector.y * cosine + vector.x * sine};
}

void MeshBuilder::Clear() {
    Vertices.clear();
    Colors.clear();
    Uvs.clear();
    Triangles.clear();
}

std::uint32_t MeshBuilder::AddVertex(Vec2 position, Color color, Vec2 uv) {
    Vertices.emplace_back(position, 0.0f);
    Colors.push_back(color);
    Uvs.push_back(uv);
    return static_cast<std::uint32_t>(Vertices.size()) - 1;
}

void MeshBuilder::AddTriangle(std::uint32_t a, std::uint32_t b, std::uint32_t c) {
    Triangles.insert(Triangles.end(), {a, b, c});
}

void MeshBuilder::AddQuadIndices(std::uint32_t a, std::uint32_t b, std::uint32_t c, std::uint32_t d) {
    AddTriangle(a, b, c);
    AddTriangle(a, c, d);
}

void MeshBuilder::AddDisk(Vec2 center, Vec2 radii, Color inner, Color outer, int segments, float feather,
                          float rotation) {
    const auto count = static_cast<std::uint32_t>(std::max(segments, 3));
    const Vec2 turn = Dir(rotation);
    const auto addRim = [&](Vec2 reach, Color color) {
        const auto first = static_cast<std::uint32_t>(Vertices.size());
        for (std::uint32_t corner = 0; corner < count; ++corner) {
            const Vec2 way = Dir(Tau * static_cast<float>(corner) / static_cast<float>(count));
            AddVertex(center + Rotate(reach * way, turn.x, turn.y), color, DiskUv(way));
        }
        return first;
    };
    const std::uint32_t middle = AddVertex(center, inner), rim = addRim(radii, outer);
    for (std::uint32_t corner = 0; corner < count; ++corner)
        AddTriangle(middle, rim + corner, rim + (corner + 1) % count);
    if (feather <= 0) return;
    const std::uint32_t soft = addRim(radii + feather, outer.WithAlpha(0));
    for (std::uint32_t corner = 0; corner < count; ++corner) {
        const std::uint32_t next = (corner + 1) % count;
        AddQuadIndices(rim + corner, soft + corner, soft + next, rim + next);
    }
}

void MeshBuilder::AddRing(Vec2 center, float innerRadius, float outerRadius, Color inner, Color outer, int segments,
                          float feather) {
    const auto start = static_cast<std::uint32_t>(Vertices.size());
    const auto count = static_cast<std::uint32_t>(std::max(segments, 3));
    for (std::uint32_t corner = 0; corner < count; ++corner) {
        const Vec2 way = Dir(Tau * static_cast<float>(corner) / static_cast<float>(count));
        AddVertex(center + way * std::max(innerRadius - feather, 0.0f), inner.WithAlpha(0), DiskUv(way));
        AddVertex(center + way * innerRadius, inner, DiskUv(way));
        AddVertex(center + way * outerRadius, outer, DiskUv(way));
        AddVertex(center + way * (outerRadius + feather), outer.WithAlpha(0), DiskUv(way));
    }
    for (std::uint32_t corner = 0; corner < count; ++corner)
        for (std::uint32_t band = 0; band < 3; ++band) {
            const std::uint32_t here = start + corner * 4 + band, next = start + (corner + 1) % count * 4 + band;
            AddQuadIndices(here, here + 1, next + 1, next);
        }
}

void MeshBuilder::AddArc(Vec2 center, float radius, float thickness, float fromDegrees, float toDegrees, Color color,
                         int segments, bool roundCaps) {
    const auto start = static_cast<std::uint32_t>(Vertices.size());
    const int count = std::max(segments, 1);
    const float half = thickness * 0.5f;
    for (int step = 0; step <= count; ++step) {
        const Vec2 way = DirAt(fromDegrees, toDegrees, step, count);
        AddVertex(center + way * (radius - half), color);
        AddVertex(center + way * (radius + half), color);
    }
    for (std::uint32_t step = 0; step < static_cast<std::uint32_t>(count); ++step) {
        const std::uint32_t here = start + step * 2;
        AddQuadIndices(here, here + 1, here + 3, here + 2);
    }
    if (!roundCaps) return;
    for (const float end : {fromDegrees, toDegrees})
        AddDisk(center + Dir(Radians(end)) * radius, Vec2(half), color, color, 10, 0);
}

void MeshBuilder::AddSector(Vec2 center, float radius, float fromDegrees, float toDegrees, Color color, int segments) {
    const std::uint32_t middle = AddVertex(center, color);
    const int count = std::max(segments, 1);
    for (int step = 0; step <= count; ++step) {
        const Vec2 way = DirAt(fromDegrees, toDegrees, step, count);
        const std::uint32_t rim = AddVertex(center + way * radius, color, DiskUv(way));
        if (step > 0) AddTriangle(middle, rim - 1, rim);
    }
}

void MeshBuilder::AddLine(Vec2 a, Vec2 b, float width, Color color) {
    const Vec2 way = b - a;
    const float length = glm::length(way);
    if (length < 0.00001f) return;
    const Vec2 aside = Vec2(-way.y, way.x) * (width * 0.5f / length);
    const std::uint32_t first = AddVertex(a + aside, color);
    AddVertex(a - aside, color);
    AddVertex(b - aside, color);
    AddVertex(b + aside, color);
    AddQuadIndices(first, first + 1, first + 2, first + 3);
}

void MeshBuilder::AddQuad(Vec2 center, Vec2 halfSize, Color color) {
    const auto first = static_cast<std::uint32_t>(Vertices.size());
    for (const Vec2 corner : {Vec2(0, 0), Vec2(1, 0), Vec2(1, 1), Vec2(0, 1)})
        AddVertex(center + halfSize * (corner * 2.0f - 1.0f), color, corner);
    AddQuadIndices(first, first + 1, first + 2, first + 3);
}

void MeshBuilder::ApplyTo(Mesh& mesh) const {
    mesh.Clear();
    mesh.SetPositions(Vertices);
    mesh.SetColors(Colors);
    mesh.SetUvs(Uvs);
    mesh.SetTriangles(Triangles);
    mesh.RecalculateBounds();
}

std::unique_ptr<Mesh> MeshBuilder::ToMesh(std::string name) const {
    auto mesh = std::make_unique<Mesh>(std::move(name));
    ApplyTo(*mesh);
    return mesh;
}
