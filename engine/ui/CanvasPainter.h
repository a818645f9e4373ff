#pragma once

#include "engine/render/CanvasMesh.h"
#include "engine/ui/CanvasAtlas.h"

#include <cstdint>
#include <span>
#include <vector>

class RectTransform;

// What a graphic looked like when it was last drawn: runs of four-cornered pieces in screen pixels.
struct CanvasDrawing {
    struct Run {
        Ref<Texture> Picture;
        Ref<Material> Look;
        std::uint32_t First = 0, Count = 0; // vertices, four a piece
        Vec2 Low{0.0f}, High{0.0f};
        bool HasLargeFields = false; // see LargeTexel
    };
    std::vector<CanvasVertex> Vertices;
    std::vector<Run> Runs;

    // What it was drawn for.
    std::uint32_t PlaceVersion = 0, AtlasVersion = 0;
    float Alpha = 1;
    bool Stale = true;
    bool Unfinished = false; // letters that are still being made are missing
};

// Takes the shapes of one graphic, in that graphic's own units. Later ones cover earlier ones.
class CanvasPainter {
public:
    struct Corner {
        Vec2 Place{0.0f};
        Vec2 Texel{0.0f}; // from the lower left corner of the texture in use
        Color32 Tint;
    };

    CanvasPainter(CanvasDrawing& into, const RectTransform& rect, float groupAlpha);

    // A tint with the alpha of the groups above the graphic.
    Color32 Shade(Color tint) const { return Color32(tint.WithAlpha(tint.A * alpha)); }
    float PixelsPerUnit() const { return pixelsPerUnit; } // how large one of its units is now
    bool IsUpright() const { return upright; }            // neither turned nor mirrored

    // What follows shows this texture; none is a plain colour. With a material of its own it is read from the
    // texture itself, so that the material finds all of it between 0 and 1.
    void Use(Texture* texture, Material* look);
    void Use(const CanvasAtlas::Picture& picture);
    // The part of it that is worth drawing, in texels.
    const Rect& Visible() const { return shown->Visible; }

    // A convex outline of three corners or more.
    void Shape(std::span<const Corner> corners);
    // A distance field, shown where it reaches the edge (see CanvasVertex). Tints from the lower left corner
    // counter-clockwise; leaning letters have their upper corners shifted by so much per unit above the baseline.
    struct Letter {
        Rect Place, Texels;
        float Edge = 0.5f, Softness = 0, Hollow = 2;
        Color32 Tints[4];
        float Lean = 0, Baseline = 0;
    };
    void Glyph(const Letter& letter);
    // Says that a letter is not ready: it is drawn again once it may be.
    void Missing() { drawing.Unfinished = true; }

private:
    void Begin(Texture* page, Material* look);
    CanvasVertex* Add(std::uint32_t count);
    Vec2 Pixel(Vec2 place) const { return toScreen[0] * place.x + toScreen[1] * place.y + toScreen[2]; }

    CanvasDrawing& drawing;
    const glm::mat3x2 toScreen;
    const float alpha;
    float pixelsPerUnit;
    bool upright;
    const CanvasAtlas::Picture* shown = nullptr;
    CanvasAtlas::Picture own;
};
