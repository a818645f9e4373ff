#pragma once

#include "engine/render/CanvasMesh.h"
#include "engine/ui/CanvasAtlas.h"

#include <cstdint>
#include <span>
#include <vector>

class RectTransform;

// The last drawing of a graphic: runs of quads in screen pixels.
struct CanvasDrawing {
    struct Run {
        Ref<Texture> Picture;
        Ref<Material> Look;
        std::uint32_t First = 0, Count = 0; // the run's vertices, four per quad
        Vec2 Low{0.0f}, High{0.0f};
        bool HasLargeFields = false; // true when some letters are drawn large, see LargeTexel
    };
    std::vector<CanvasVertex> Vertices;
    std::vector<Run> Runs;

    // The state that the drawing was made for. When it changes, the drawing is out of date.
    std::uint32_t PlaceVersion = 0, AtlasVersion = 0;
    float Alpha = 1;
    bool Stale = true;
    bool Unfinished = false; // true when some letters were not ready yet, so the graphic must be drawn again
};

// Receives the shapes of one graphic, in that graphic's layout units. Later shapes cover earlier ones.
class CanvasPainter {
public:
    struct Corner {
        Vec2 Place{0.0f};
        Vec2 Texel{0.0f}; // place in the current texture, from its lower left corner
        Color32 Tint;
    };

    CanvasPainter(CanvasDrawing& into, const RectTransform& rect, float groupAlpha);

    // The tint, faded by the groups above the graphic.
    Color32 Shade(Color tint) const { return Color32(tint.WithAlpha(tint.A * alpha)); }
    float PixelsPerUnit() const { return pixelsPerUnit; } // current size of a layout unit in pixels
    bool IsUpright() const { return upright; }            // true when the graphic is neither rotated nor mirrored

    // Sets the texture of the following shapes; null gives a plain colour. With a material, the texture itself is used
    // instead of its copy in the atlas, so that the material gets texture coordinates from 0 to 1.
    void Use(Texture* texture, Material* look);
    void Use(const CanvasAtlas::Picture& picture);
    // The part of the current texture that is worth drawing, in texels.
    const Rect& Visible() const { return shown->Visible; }

    // Adds a convex polygon of three or more corners.
    void Shape(std::span<const Corner> corners);
    // A letter's distance field, drawn up to the value Edge (see CanvasVertex). Tints start at the lower left corner
    // and go counter-clockwise. Lean slants italic letters: it shifts the upper corners per unit of height above the
    // baseline.
    struct Letter {
        Rect Place, Texels;
        float Edge = 0.5f, Softness = 0, Hollow = 2;
        Color32 Tints[4];
        float Lean = 0, Baseline = 0;
    };
    void Glyph(const Letter& letter);
    // Reports a letter that is not ready yet, so that the graphic is drawn again later.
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
