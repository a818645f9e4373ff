#pragma once

#include "engine/base/Color.h"
#include "engine/base/Math.h"
#include "engine/base/Ref.h"
#include "engine/render/Material.h"
#include "engine/render/Texture.h"

#include <cstdint>
#include <vector>

// What a canvas hands to the renderer: triangles in screen pixels from the lower left corner, in
// display colours, drawn in order without depth.

// A picture shows its texel times the tint. A distance field (glyphs: white, the distance in alpha,
// 0.5 on the outline) shows the tint where the distance reaches Edge but not Hollow, fading over Softness
// on both sides and over one screen pixel at least.
struct CanvasVertex {
    Vec2 Position{0.0f};
    Vec2 Uv{0.0f};
    Color32 Tint;
    float Edge = -1.0f; // below 0: a picture
    float Softness = 0.0f;
    float Hollow = 2.0f; // above 1: filled
};

// Where triangles show: a rectangle in pixels whose edges fade inward, and the alpha of a mask picture.
struct CanvasClip {
    Rect Area;
    Vec2 Softness{0.0f};
    // The mask picture, none for most. A pixel's place in the mask's own rectangle is ToMask * (x, y, 1);
    // the nine-slice cuts then lead to texture coordinates: a place between Cuts[i] and Cuts[i + 1]
    // reads between Texels[i] and Texels[i + 1], on each axis.
    Ref<Texture> Mask;
    glm::mat3x2 ToMask{0.0f};
    Vec2 Cuts[4] = {};
    Vec2 Texels[4] = {};
};

// Pixels. Distance fields whose texels are shown larger need a closer look, which costs several times as much.
constexpr float LargeTexel = 2.5f;

struct CanvasBatch {
    std::uint32_t FirstIndex = 0, IndexCount = 0;
    Ref<Texture> Picture;        // an atlas page, or a texture of its own; none draws white
    Ref<Material> Look;          // none for nearly everything: the canvas shader
    int Clip = -1;               // index into Clips, -1 for none
    bool HasLargeFields = false; // see LargeTexel
};

struct CanvasMesh {
    std::vector<CanvasVertex> Vertices;
    std::vector<std::uint32_t> Indices;
    std::vector<CanvasBatch> Batches;
    std::vector<CanvasClip> Clips;
    std::uint32_t Version = 0; // changes when the above did: only then is it copied to the graphics card
    mutable std::uint32_t RendererSlot = 0;
};
