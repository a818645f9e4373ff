/*
 * Turns shapes in layout units into quads in screen pixels. The constructor empties the drawing,
 * Use picks a texture and opens a run when needed, and Shape and Glyph append to the last run and
 * widen its bounds, by which the builder later clips and sorts it. Use must come before the first
 * shape, since both read the current picture and run.
 */
#include "engine/ui/CanvasPainter.h"

#include "engine/ui/RectTransform.h"

#include <algorithm>
#include <cmath>

CanvasPainter::CanvasPainter(CanvasDrawing& into, const RectTransform& rect, float groupAlpha)
    : drawing(into), toScreen(rect.ToScreen()), alpha(groupAlpha) {
    const Vec2 x = toScreen[0], y = toScreen[1];
    // The root of the area scale, which rotating or mirroring doesn't change: stretching by 2 and
    // 8 gives 4.
    pixelsPerUnit = std::sqrt(std::abs(x.x * y.y - x.y * y.x));
    upright = x.y == 0 && y.x == 0 && x.x > 0 && y.y > 0;
    drawing.Vertices.clear();
    drawing.Runs.clear();
    drawing.Unfinished = false;
}

void CanvasPainter::Use(Texture* texture, Material* look) {
    if (!look) return Use(texture ? CanvasAtlas::Find(*texture) : CanvasAtlas::White());
    // Without a texture the size counts as 1 by 1, so texels from 0 to 1 span the whole range.
    const Vec2 size = texture ? Vec2(texture->Width(), texture->Height()) : Vec2(1.0f);
    own = {texture, Vec2(0.0f), Vec2(1.0f) / size, Rect::FromCorners(Vec2(0.0f), size)};
    shown = &own;
    Begin(texture, look);
}

void CanvasPainter::Use(const CanvasAtlas::Picture& picture) {
    // Only the address is kept, so the picture must stay in place while shapes are added.
    shown = &picture;
    Begin(picture.Page.Get(), nullptr);
}

void CanvasPainter::Begin(Texture* page, Material* look) {
    // Only the last run may go on; adding to an earlier one would put new shapes beneath those in
    // between.
    if (!drawing.Runs.empty() && drawing.Runs.back().Picture == page && drawing.Runs.back().Look == look) return;
    const auto first = static_cast<std::uint32_t>(drawing.Vertices.size());
    // The bounds start inside out, so that the first corner sets both.
    drawing.Runs.push_back({page, look, first, 0, Vec2(1e9f), Vec2(-1e9f)});
}

CanvasVertex* CanvasPainter::Add(std::uint32_t count) {
    const std::size_t first = drawing.Vertices.size();
    drawing.Vertices.resize(first + count);
    drawing.Runs.back().Count += count;
    // Valid only until the next call, which may move the vertices.
    return &drawing.Vertices[first];
}

void CanvasPainter::Shape(std::span<const Corner> corners) {
    if (corners.size() < 3) return;
    CanvasDrawing::Run& run = drawing.Runs.back();
    // The polygon becomes a fan of quads; an odd last triangle uses one corner twice.
    const std::size_t pieces = (corners.size() - 1) / 2;
    // Six corners give the quads 0 1 2 3 and 0 3 4 5; five give 0 1 2 3 and 0 3 4 4.
    CanvasVertex* vertex = Add(static_cast<std::uint32_t>(pieces * 4));
    for (std::size_t piece = 0; piece < pieces; ++piece) {
        for (const std::size_t at : {std::size_t(0), piece * 2 + 1, piece * 2 + 2, piece * 2 + 3}) {
            const Corner& corner = corners[std::min(at, corners.size() - 1)];
            const Vec2 pixel = Pixel(corner.Place);
            run.Low = glm::min(run.Low, pixel);
            run.High = glm::max(run.High, pixel);
            *vertex++ = {pixel, shown->Origin + corner.Texel * shown->PerTexel, corner.Tint};
        }
    }
}

void CanvasPainter::Glyph(const Letter& letter) {
    CanvasDrawing::Run& run = drawing.Runs.back();
    const Vec2 low = letter.Place.Min(), high = letter.Place.Max();
    const Vec2 from = shown->Origin + letter.Texels.Min() * shown->PerTexel;
    const Vec2 to = shown->Origin + letter.Texels.Max() * shown->PerTexel;
    // With a lean of 0.2, a top 20 above the baseline moves right by 4, and a foot 5 below it
    // moves left by 1.
    const float foot = (low.y - letter.Baseline) * letter.Lean, head = (high.y - letter.Baseline) * letter.Lean;
    const Vec2 places[] = {
        {low.x + foot, low.y}, {high.x + foot, low.y}, {high.x + head, high.y}, {low.x + head, high.y}};
    const Vec2 uvs[] = {from, {to.x, from.y}, to, {from.x, to.y}};
    // Compares pixels per texel without dividing: 40 units at 2 pixels each over 32 texels are
    // 2.5.
    run.HasLargeFields |= letter.Place.Height * pixelsPerUnit > LargeTexel * letter.Texels.Height;
    CanvasVertex* vertex = Add(4);
    for (std::size_t corner = 0; corner < 4; ++corner) {
        const Vec2 pixel = Pixel(places[corner]);
        run.Low = glm::min(run.Low, pixel);
        run.High = glm::max(run.High, pixel);
        vertex[corner] = {pixel, uvs[corner], letter.Tints[corner], letter.Edge, letter.Softness, letter.Hollow};
    }
}
