#pragma once

#include "engine/base/Color.h"
#include "engine/base/Math.h"
#include "engine/base/Ref.h"
#include "engine/render/Material.h"
#include "engine/render/Texture.h"

#include <cstdint>
#include <vector>

// What a canvas hands to the renderer: triangles in screen pixels from the lower left corner, in display colours
// (sRGB), drawn in order and without a depth test.

// A vertex of a picture or of a distance field. Pictures show their texels times the tint. Distance fields are used for
// letters: their alpha is the distance to the outline, 0.5 on the outline itself. They are filled with the tint where
// alpha lies between Edge and Hollow. Both limits fade over Softness to either side, and over at least one screen
// pixel.
struct CanvasVertex {
    Vec2 Position{0.0f};
    Vec2 Uv{0.0f};
    Color32 Tint;
    float Edge = -1.0f; // lower limit of alpha; below 0, the vertex belongs to a picture
    float Softness = 0.0f;
    float Hollow = 2.0f; // upper limit of alpha; above 1, the shape is filled, with no hole inside
};

// The area in which triangles are visible: a rectangle in pixels, whose edges fade inward over Softness, and the alpha
// of a mask picture.
struct CanvasClip {
    Rect Area;
    Vec2 Softness{0.0f};
    // The mask picture, null for most clips. ToMask * (x, y, 1) turns a pixel into a position in the mask's own
    // rectangle. The nine-slice cuts turn that into texture coordinates: a position between Cuts[i] and Cuts[i + 1]
    // reads the texture between Texels[i] and Texels[i + 1], on each axis.
    Ref<Texture> Mask;
    glm::mat3x2 ToMask{0.0f};
    Vec2 Cuts[4] = {};
    Vec2 Texels[4] = {};
};

// Screen pixels per texel. Distance fields that are enlarged more than this need extra smoothing, which costs several
// times as much.
constexpr float LargeTexel = 2.5f;

struct CanvasBatch {
    std::uint32_t FirstIndex = 0, IndexCount = 0;
    Ref<Texture> Picture;        // the texture: an atlas page or a separate one; null draws plain white
    Ref<Material> Look;          // the material; null draws with the standard canvas shader, as nearly all batches do
    int Clip = -1;               // index into Clips, -1 if not clipped
    bool HasLargeFields = false; // true when some letters in the batch are enlarged beyond LargeTexel
};

struct CanvasMesh {
    std::vector<CanvasVertex> Vertices;
    std::vector<std::uint32_t> Indices;
    std::vector<CanvasBatch> Batches;
    std::vector<CanvasClip> Clips;
    std::uint32_t Version = 0; // changes with the mesh, which is copied to the graphics card only then
    mutable std::uint32_t RendererSlot = 0;
};
