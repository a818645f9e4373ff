#pragma once

#include "engine/render/DrawPlan.h"
#include "engine/render/Mesh.h"
#include "engine/render/gl/GlFunctions.h"

#include <span>
#include <vector>

struct CanvasBatch;
struct CanvasMesh;

// The graphics card's copies of meshes and canvases.
class GlMeshes {
public:
    explicit GlMeshes(const GlFunctions& gl);

    // Of the whole frame; draw calls name theirs by number.
    void SetPlaces(std::span<const PlacedMesh> places);
    void Draw(const DrawCall& call);

    // Draw its batches before the next canvas begins.
    void BeginCanvas(const CanvasMesh& canvas);
    void Draw(const CanvasBatch& batch);

    // A triangle that covers the picture; its corners come from the shader.
    void DrawScreen();

    // Frees the copies of meshes that are gone and of canvases that were not shown for a while.
    void Sweep();
    void Release();

private:
    struct Buffers {
        GLuint Layout = 0; // the vertex array
        GLuint Shape = 0, Details = 0, Indices = 0;
    };
    struct MeshEntry {
        Ref<const Mesh> Source;
        Buffers On;
        std::vector<std::uint32_t> FirstIndex; // of each submesh
    };
    struct CanvasEntry {
        const CanvasMesh* Source = nullptr;
        Buffers On;
        std::uint32_t Version = 0;
        int IdleFrames = 0;
    };

    MeshEntry& Find(const Mesh& mesh);
    void WriteShape(const Mesh& mesh, const MeshEntry& entry);
    void WriteAll(const Mesh& mesh, MeshEntry& entry);
    void Create(Buffers& buffers) const;
    void Delete(Buffers& buffers) const;
    void Attribute(GLuint location, int channels, GLenum type, bool share, std::size_t stride,
                   std::size_t offset) const;

    const GlFunctions* gl;
    GLuint places = 0, nothing = 0;
    std::vector<MeshEntry> meshes; // a mesh's slot counts from 1
    std::vector<CanvasEntry> canvases;
    std::vector<std::byte> scratch;
};
