/*
 * Fills a mesh's lists and records each change in one of two version counters. The setters copy
 * the given data; a position or normal list that keeps its length raises shapeVersion, while a new
 * length or a change to another list raises layoutVersion. Positions have to be set before
 * triangles, because SetTriangles checks the indices against them. Normals and bounds do not
 * follow the positions by themselves, so they have to be recalculated or set after a change.
 */
#include "engine/render/Mesh.h"

#include "engine/base/Log.h"

#include <algorithm>
#include <fmt/format.h>

void Mesh::Clear() {
    positions.clear();
    normals.clear();
    uvs.clear();
    tangents.clear();
    colors.clear();
    submeshes.resize(1);
    submeshes[0].clear();
    ++layoutVersion;
}

void Mesh::SetPositions(std::span<const Vec3> given) {
    // The lengths are compared before the assignment, which would make them equal. Replacing 4
    // positions with 4 others raises shapeVersion, replacing them with 5 raises layoutVersion.
    if (given.size() == positions.size())
        ++shapeVersion;
    else
        ++layoutVersion;
    positions.assign(given.begin(), given.end());
}

void Mesh::SetNormals(std::span<const Vec3> given) {
    if (given.size() == normals.size())
        ++shapeVersion;
    else
        ++layoutVersion;
    normals.assign(given.begin(), given.end());
}

void Mesh::SetTangents(std::span<const Vec4> given) {
    tangents.assign(given.begin(), given.end());
    ++layoutVersion;
}

void Mesh::SetColors(std::span<const Color> given) {
    colors.assign(given.begin(), given.end());
    ++layoutVersion;
}

void Mesh::SetUvs(std::span<const Vec3> given) {
    uvs.assign(given.begin(), given.end());
    ++layoutVersion;
}

void Mesh::SetUvs(std::span<const Vec2> given) {
    uvs.resize(given.size());
    std::transform(given.begin(), given.end(), uvs.begin(), [](Vec2 uv) { return Vec3(uv, 0.0f); });
    ++layoutVersion;
}

void Mesh::SetSubmeshCount(int count) {
    submeshes.resize(static_cast<std::size_t>(std::max(count, 1)));
    ++layoutVersion;
}

void Mesh::SetTriangles(std::span<const std::uint32_t> indices, int submesh) {
    // An empty list passes both checks and so empties the submesh. A rejected call leaves the old
    // triangles and the versions as they were.
    const bool inside = std::all_of(indices.begin(), indices.end(), [this](auto i) { return i < positions.size(); });
    if (!inside || indices.size() % 3 != 0) {
        Log::Error(fmt::format("[Mesh] {}: triangles refer to vertices that it does not have", name));
        return;
    }
    // If there is one submesh, index 2 grows the list to three, and the one between stays empty.
    if (submesh >= SubmeshCount()) SetSubmeshCount(submesh + 1);
    submeshes[static_cast<std::size_t>(submesh)].assign(indices.begin(), indices.end());
    ++layoutVersion;
}

const std::vector<std::uint32_t>& Mesh::Triangles(int submesh) const {
    return submeshes[static_cast<std::size_t>(submesh)];
}

void Mesh::RecalculateNormals() {
    if (normals.size() != positions.size()) ++layoutVersion;
    normals.assign(positions.size(), Vec3(0.0f));
    for (const auto& triangles : submeshes) {
        // Adding to the corner instead of subtracting from the size keeps an empty list from
        // wrapping below zero.
        for (std::size_t corner = 0; corner + 2 < triangles.size(); corner += 3) {
            const std::uint32_t a = triangles[corner], b = triangles[corner + 1], c = triangles[corner + 2];
            // The length of the cross product is twice the triangle's area, so adding it
            // unnormalized gives larger triangles more weight. Right angles with legs of 2 and 2
            // add a length of 4, those with 1 and 1 a length of 1.
            const Vec3 area = glm::cross(positions[b] - positions[a], positions[c] - positions[a]);
            normals[a] += area;
            normals[b] += area;
            normals[c] += area;
        }
    }
    for (Vec3& normal : normals) normal = Normalized(normal);
    ++shapeVersion;
}

void Mesh::RecalculateBounds() {
    if (positions.empty()) {
        bounds = {};
        return;
    }
    Vec3 low = positions[0], high = positions[0];
    for (const Vec3& position : positions) {
        low = glm::min(low, position);
        high = glm::max(high, position);
    }
    // The centre and half the size: 2 to 6 along an axis becomes 4 and 2.
    bounds = {(low + high) * 0.5f, (high - low) * 0.5f};
}
