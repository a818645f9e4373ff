#pragma once

#include "engine/render/DrawPlan.h"
#include "engine/render/Mesh.h"
#include "engine/render/gl/GlFunctions.h"

#include <span>
#include <vector>

struct CanvasBatch;
struct CanvasMesh;

// Copies of meshes and canvases on the graphics card.
class GlMeshes {
public:
    explicit GlMeshes(const GlFunctions& gl);

    // Uploads the places of all meshes in the frame. Draw calls refer to them by index.
    void SetPlaces(std::span<const PlacedMesh> places);
    void Draw(const DrawCall& call);

    // Uploads the canvas if it changed. Draw its batches before beginning the next canvas.
    void BeginCanvas(const CanvasMesh& canvas);
    void Draw(const CanvasBatch& batch);

    // Draws a triangle that covers the whole picture. The shader computes its corners.
    void DrawScreen();

    // Frees the copies of destroyed meshes, and of canvases that were not shown for a while.
    void Sweep();
    void Release();

private:
    struct Buffers {
        GLuint Layout = 0; // vertex array object
        GLuint Shape = 0, Details = 0, Indices = 0;
    };
    struct MeshEntry {
        Ref<const Mesh> Source;
        Buffers On;
        std::vector<std::uint32_t> FirstIndex; // first index of each submesh in Indices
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
    std::vector<MeshEntry> meshes; // a mesh with slot n is at index n - 1
    std::vector<CanvasEntry> canvases;
    std::vector<std::byte> scratch;
};
