/*
 * Keeps copies of meshes and canvases in graphics buffers and draws from them. Each source stores
 * a slot number into a list here, and the entry in that slot names its source, so both must agree
 * before a copy is reused. Version numbers decide how much is uploaded again. SetPlaces has to
 * come before the mesh draws, which pick their instances from that buffer, and BeginCanvas before
 * its batches. Sweep empties entries without moving the others, and an entry whose Layout is 0 is
 * free for a newcomer.
 */
#include "engine/render/gl/GlMeshes.h"

#include "engine/render/CanvasMesh.h"

#include <algorithm>
#include <cstring>

namespace {
// Vertex attribute locations in the shaders of the scene and of canvases.
enum Location : GLuint { Position, Normal, Tangent, Tint, Uv, PlaceX, PlaceY, PlaceZ, PlaceTint };
// These numbers overlap with Location without a clash, because each mesh and each canvas has its
// own vertex array object.
enum CanvasLocation : GLuint { CanvasPosition, CanvasUv, CanvasTint, CanvasField };

constexpr int LongestIdle = 120; // frames after which a hidden canvas frees its buffers

template <class Value> std::size_t SizeOf(const std::vector<Value>& list) { return list.size() * sizeof(Value); }
const void* Offset(std::size_t bytes) { return reinterpret_cast<const void*>(bytes); }
} // namespace

GlMeshes::GlMeshes(const GlFunctions& functions) : gl(&functions) {
    gl->GenBuffers(1, &places);
    gl->GenVertexArrays(1, &nothing);
}

void GlMeshes::Create(Buffers& buffers) const {
    gl->GenVertexArrays(1, &buffers.Layout);
    gl->GenBuffers(1, &buffers.Shape);
    gl->GenBuffers(1, &buffers.Details);
    gl->GenBuffers(1, &buffers.Indices);
}

void GlMeshes::Delete(Buffers& buffers) const {
    gl->DeleteVertexArrays(1, &buffers.Layout);
    gl->DeleteBuffers(1, &buffers.Shape);
    gl->DeleteBuffers(1, &buffers.Details);
    gl->DeleteBuffers(1, &buffers.Indices);
    // Zeroes the names, and a Layout of 0 is what marks an entry as free in Find and BeginCanvas.
    buffers = {};
}

// The attribute records the buffer bound to GL_ARRAY_BUFFER at this moment, so callers bind the
// right one first. With share set, integers reach the shader as fractions, an unsigned byte of 255
// as 1.0.
void GlMeshes::Attribute(GLuint location, int channels, GLenum type, bool share, std::size_t stride,
                         std::size_t offset) const {
    gl->EnableVertexAttribArray(location);
    gl->VertexAttribPointer(location, channels, type, share ? GL_TRUE : GL_FALSE, static_cast<GLsizei>(stride),
                            Offset(offset));
}

void GlMeshes::SetPlaces(std::span<const PlacedMesh> given) {
    gl->BindBuffer(GL_ARRAY_BUFFER, places);
    gl->BufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(given.size_bytes()), given.data(), GL_STREAM_DRAW);
}

// Uploads the positions, then the normals: the part that changes when a mesh moves.
void GlMeshes::WriteShape(const Mesh& mesh, const MeshEntry& entry) {
    // The normals start right after the positions, and only WriteAll records that offset. So a
    // mesh whose vertex count changes needs a new LayoutVersion, not just a new ShapeVersion.
    const std::size_t positions = SizeOf(mesh.Positions()), normals = SizeOf(mesh.Normals());
    gl->BindBuffer(GL_ARRAY_BUFFER, entry.On.Shape);
    gl->BufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(positions + normals), nullptr, GL_STREAM_DRAW);
    gl->BufferSubData(GL_ARRAY_BUFFER, 0, static_cast<GLsizeiptr>(positions), mesh.Positions().data());
    if (normals > 0)
        gl->BufferSubData(GL_ARRAY_BUFFER, static_cast<GLintptr>(positions), static_cast<GLsizeiptr>(normals),
                          mesh.Normals().data());
}

void GlMeshes::WriteAll(const Mesh& mesh, MeshEntry& entry) {
    gl->BindVertexArray(entry.On.Layout);
    // Turns off what an earlier layout may have used. A location without an array reads the
    // constant that Draw sets, so a mesh that lost its colours becomes white instead of reading
    // stale data.
    for (const GLuint location : {Normal, Tangent, Tint, Uv}) gl->DisableVertexAttribArray(location);
    WriteShape(mesh, entry);
    const std::size_t count = mesh.Positions().size();
    Attribute(Position, 3, GL_FLOAT, false, sizeof(Vec3), 0);
    if (mesh.Normals().size() == count) Attribute(Normal, 3, GL_FLOAT, false, sizeof(Vec3), SizeOf(mesh.Positions()));

    const bool hasTangents = mesh.Tangents().size() == count, hasColors = mesh.Colors().size() == count,
               hasUvs = mesh.Uvs().size() == count;
    // The details lie one after the other in a single buffer, and a lacking list takes no room.
    // With 100 vertices, 16-byte tangents and 8-byte colours, the colours start at byte 1600 and
    // the uvs at 2400, or at 800 without tangents.
    const std::size_t tangents = hasTangents ? SizeOf(mesh.Tangents()) : 0;
    const std::size_t colors = hasColors ? count * sizeof(HalfColor) : 0;
    const std::size_t uvs = hasUvs ? SizeOf(mesh.Uvs()) : 0;
    scratch.resize(tangents + colors + uvs);
    if (hasTangents) std::memcpy(scratch.data(), mesh.Tangents().data(), tangents);
    if (hasColors) {
        std::byte* into = scratch.data() + tangents;
        for (const Color& color : mesh.Colors()) {
            const HalfColor light = ToHalfLight(color);
            std::memcpy(into, &light, sizeof light);
            into += sizeof light;
        }
    }
    if (hasUvs) std::memcpy(scratch.data() + tangents + colors, mesh.Uvs().data(), uvs);
    gl->BindBuffer(GL_ARRAY_BUFFER, entry.On.Details);
    gl->BufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(scratch.size()), scratch.data(), GL_DYNAMIC_DRAW);
    if (hasTangents) Attribute(Tangent, 4, GL_FLOAT, false, sizeof(Vec4), 0);
    if (hasColors) Attribute(Tint, 4, GL_HALF_FLOAT, false, sizeof(HalfColor), tangents);
    if (hasUvs) Attribute(Uv, 3, GL_FLOAT, false, sizeof(Vec3), tangents + colors);
    // A divisor of 1 advances these once per instance, not per vertex. Their pointers depend on
    // the draw call, so Draw sets them.
    for (const GLuint location : {PlaceX, PlaceY, PlaceZ, PlaceTint}) {
        gl->EnableVertexAttribArray(location);
        gl->VertexAttribDivisor(location, 1);
    }

    entry.FirstIndex.clear();
    std::size_t indexCount = 0;
    for (int submesh = 0; submesh < mesh.SubmeshCount(); ++submesh) {
        // Submeshes share one index buffer: with 36 and 12 indices they start at 0 and 36, and the
        // second is uploaded at byte 144.
        entry.FirstIndex.push_back(static_cast<std::uint32_t>(indexCount));
        indexCount += mesh.Triangles(submesh).size();
    }
    gl->BindBuffer(GL_ELEMENT_ARRAY_BUFFER, entry.On.Indices);
    gl->BufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(indexCount * 4), nullptr, GL_DYNAMIC_DRAW);
    for (int submesh = 0; submesh < mesh.SubmeshCount(); ++submesh) {
        const auto& triangles = mesh.Triangles(submesh);
        gl->BufferSubData(GL_ELEMENT_ARRAY_BUFFER,
                          static_cast<GLintptr>(entry.FirstIndex[static_cast<std::size_t>(submesh)] * 4),
                          static_cast<GLsizeiptr>(SizeOf(triangles)), triangles.data());
    }
}

// Returns the updated entry of a mesh and leaves its vertex array object bound, whichever branch
// runs. The reference holds only until the next new mesh, which may make the list grow.
GlMeshes::MeshEntry& GlMeshes::Find(const Mesh& mesh) {
    Mesh::Copy& copy = mesh.RendererCopy();
    // Slot 0 means no copy yet, and slot 3 means meshes[2]. Sweep may have emptied the slot and
    // another mesh taken it, or Release cleared the list, so the entry must also name this mesh.
    const bool known = copy.Slot > 0 && copy.Slot <= meshes.size() && meshes[copy.Slot - 1].Source == &mesh;
    if (!known) {
        const auto free =
            std::find_if(meshes.begin(), meshes.end(), [](const MeshEntry& entry) { return !entry.On.Layout; });
        copy.Slot = static_cast<std::uint32_t>(free - meshes.begin()) + 1;
        if (free == meshes.end()) meshes.emplace_back();
        meshes[copy.Slot - 1].Source = mesh;
        Create(meshes[copy.Slot - 1].On);
    }
    MeshEntry& entry = meshes[copy.Slot - 1];
    if (!known || copy.LayoutVersion != mesh.LayoutVersion()) {
        WriteAll(mesh, entry);
    } else {
        if (copy.ShapeVersion != mesh.ShapeVersion()) WriteShape(mesh, entry);
        gl->BindVertexArray(entry.On.Layout);
    }
    copy.LayoutVersion = mesh.LayoutVersion();
    copy.ShapeVersion = mesh.ShapeVersion();
    return entry;
}

void GlMeshes::Draw(const DrawCall& call) {
    const Mesh& mesh = *call.Shape;
    const MeshEntry& entry = Find(mesh);
    const auto submesh = static_cast<std::size_t>(call.Submesh);
    // Find may have bound another buffer, so this has to come after it. OpenGL ES 3.0 draws take
    // no first instance, so the pointers are moved instead: FirstPlace 10 starts ten PlacedMesh
    // sizes into the buffer.
    gl->BindBuffer(GL_ARRAY_BUFFER, places);
    const std::size_t first = call.FirstPlace * sizeof(PlacedMesh);
    for (const auto& [location, offset] : {std::pair(PlaceX, offsetof(PlacedMesh, X)),
                                           {PlaceY, offsetof(PlacedMesh, Y)},
                                           {PlaceZ, offsetof(PlacedMesh, Z)}})
        gl->VertexAttribPointer(location, 4, GL_FLOAT, GL_FALSE, sizeof(PlacedMesh), Offset(first + offset));
    gl->VertexAttribPointer(PlaceTint, 4, GL_HALF_FLOAT, GL_FALSE, sizeof(PlacedMesh),
                            Offset(first + offsetof(PlacedMesh, Tint)));
    // Default values for what the mesh lacks.
    gl->VertexAttrib3f(Normal, 0, 1, 0);
    gl->VertexAttrib4f(Tangent, 1, 0, 0, -1);
    gl->VertexAttrib4f(Tint, 1, 1, 1, 1);
    gl->VertexAttrib3f(Uv, 0, 0, 0);
    gl->DrawElementsInstanced(GL_TRIANGLES, static_cast<GLsizei>(mesh.Triangles(call.Submesh).size()), GL_UNSIGNED_INT,
                              Offset(entry.FirstIndex[submesh] * std::size_t{4}),
                              static_cast<GLsizei>(call.PlaceCount));
}

void GlMeshes::BeginCanvas(const CanvasMesh& canvas) {
    const bool known = canvas.RendererSlot > 0 && canvas.RendererSlot <= canvases.size()
                       && canvases[canvas.RendererSlot - 1].Source == &canvas;
    if (!known) {
        const auto free =
            std::find_if(canvases.begin(), canvases.end(), [](const auto& entry) { return !entry.On.Layout; });
        canvas.RendererSlot = static_cast<std::uint32_t>(free - canvases.begin()) + 1;
        if (free == canvases.end()) canvases.emplace_back();
        canvases[canvas.RendererSlot - 1].Source = &canvas;
        Create(canvases[canvas.RendererSlot - 1].On);
    }
    CanvasEntry& entry = canvases[canvas.RendererSlot - 1];
    entry.IdleFrames = 0;
    gl->BindVertexArray(entry.On.Layout);
    // The vertex array object is already bound here, so batches can draw even when nothing is
    // uploaded.
    if (known && entry.Version == canvas.Version) return;
    entry.Version = canvas.Version;
    gl->BindBuffer(GL_ARRAY_BUFFER, entry.On.Shape);
    gl->BufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(SizeOf(canvas.Vertices)), canvas.Vertices.data(),
                   GL_STREAM_DRAW);
    gl->BindBuffer(GL_ELEMENT_ARRAY_BUFFER, entry.On.Indices);
    gl->BufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(SizeOf(canvas.Indices)), canvas.Indices.data(),
                   GL_STREAM_DRAW);
    // The attributes refer to buffer names and offsets that stay the same while the entry is in
    // use, so only a new entry needs them.
    if (known) return;
    Attribute(CanvasPosition, 2, GL_FLOAT, false, sizeof(CanvasVertex), offsetof(CanvasVertex, Position));
    Attribute(CanvasUv, 2, GL_FLOAT, false, sizeof(CanvasVertex), offsetof(CanvasVertex, Uv));
    Attribute(CanvasTint, 4, GL_UNSIGNED_BYTE, true, sizeof(CanvasVertex), offsetof(CanvasVertex, Tint));
    Attribute(CanvasField, 3, GL_FLOAT, false, sizeof(CanvasVertex), offsetof(CanvasVertex, Edge));
}

void GlMeshes::Draw(const CanvasBatch& batch) {
    gl->DrawElements(GL_TRIANGLES, static_cast<GLsizei>(batch.IndexCount), GL_UNSIGNED_INT,
                     Offset(batch.FirstIndex * std::size_t{4}));
}

void GlMeshes::DrawScreen() {
    // An empty vertex array object keeps the attributes of the last mesh out of this draw.
    gl->BindVertexArray(nothing);
    gl->DrawArrays(GL_TRIANGLES, 0, 3);
}

void GlMeshes::Sweep() {
    for (MeshEntry& entry : meshes) {
        if (!entry.Source.Lost()) continue;
        Delete(entry.On);
        entry.Source = {};
    }
    for (CanvasEntry& entry : canvases) {
        // BeginCanvas resets the count, so the buffers go at the 120th Sweep after the canvas was
        // last begun. Source is only compared and never read through, so the pointer may outlive
        // the canvas.
        if (!entry.Source || ++entry.IdleFrames < LongestIdle) continue;
        Delete(entry.On);
        entry.Source = nullptr;
    }
}

void GlMeshes::Release() {
    // Entries emptied by Sweep hold zero names, which the library ignores when deleting. Only the
    // constructor makes places and nothing, so no drawing can follow.
    for (MeshEntry& entry : meshes) Delete(entry.On);
    for (CanvasEntry& entry : canvases) Delete(entry.On);
    meshes.clear();
    canvases.clear();
    gl->DeleteBuffers(1, &places);
    gl->DeleteVertexArrays(1, &nothing);
}
