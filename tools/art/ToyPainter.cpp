/*
 * Builds a toy's picture in layers, from the back to the front: a shadow, an ink silhouette and
 * then the parts in the drawing's order. The alpha of the parts serves as coverage, from which
 * distance fields give the grown outlines and a cushion gives the slope at each pixel. A part that
 * isn't flat first gets a dark seam and is then shaded by turning each slope into a surface normal
 * lit by a fixed sun. Lengths are given in units of the drawing and multiplied by its pixels per
 * unit, so the look doesn't depend on the picture's size.
 */
#include "tools/art/ToyPainter.h"

#include "tools/art/CandyColors.h"
#include "tools/art/PixelFields.h"

#include <algorithm>
#include <map>

using namespace Shapes;

namespace {
constexpr Color Ink{0.106f, 0.102f, 0.306f}, Dusk{0.03f, 0.03f, 0.2f};
constexpr float Outline = 2.8f, Seam = 1.1f; // units of the drawing
// Y points up and Z toward the viewer. Mirror lies halfway between the sun and the viewer, so a
// surface facing it reflects the sun straight into the eye.
const Vec3 Sun = Normalized(Vec3(-0.38f, 0.78f, 0.5f)), Mirror = Normalized(Sun + Vec3(0, 0, 1));

bool IsWhite(Color color) {
    const EyeColor eye = EyeColor::Of(color);
    return eye.Chroma < 0.04f && eye.Lightness > 0.9f;
}

// The tones of a colour on surfaces that lean toward the sun or away from it.
struct ToyColors {
    Color Base, Light, Shade, Glow, Spark;

    // Near whites get fixed tones with a bluish shade, while other colours derive theirs from the
    // base.
    explicit ToyColors(Color base) : Base(base) {
        const bool isWhite = IsWhite(base);
        Light = isWhite ? Color::White : Toned(base, {0.42f, 0.95f, 0.10f});
        Shade = isWhite ? Color(0.725f, 0.753f, 0.918f) : Toned(base, {-0.26f, 1.08f, 0, 0.10f});
        Glow = isWhite ? Color(0.957f, 0.965f, 1) : Toned(base, {0.30f, 1.10f, 0.10f});
        Spark = isWhite ? Color::White : Toned(base, {0.93f, 0.50f, 0.05f});
    }

    // The lean is the sideways part of a unit normal, and its length tells how steep the surface
    // is. A level spot has a lit value of about 0.5 and so shows nearly the plain base colour.
    // Shade is reached at -0.25 and Light at about 0.95.
    Color At(Vec2 lean, float gloss) const {
        const float steep = std::min(glm::length(lean), 1.0f);
        const Vec3 normal(lean.x, lean.y, std::sqrt(std::max(1 - steep * steep, 0.02f)));
        const float lit = glm::dot(normal, Sun);
        Color color = lit > 0.5f ? Lerp(Base, Light, (lit - 0.5f) * 2.2f) : Lerp(Shade, Base, (lit + 0.25f) / 0.75f);
        // Light that passed through the toy collects a little above its lower edge.
        color = Lerp(color, Glow, Clamp01(-lean.y) * SmoothStep(1, 0.65f, steep) * 0.8f);
        // The highlight is full within about 10 degrees of Mirror and gone beyond 17. The normal
        // is normalized again because the floor of 0.02 makes it slightly too long at the rim.
        const float shine = SmoothStep(0.955f, 0.985f, glm::dot(Normalized(normal), Mirror));
        return Lerp(color, Spark, shine * gloss * 0.85f);
    }
};

PixelField CoverageOf(const Drawing::Part& part) {
    PixelField coverage;
    for (const Color& pixel : part.Pixels) coverage.push_back(pixel.A);
    return coverage;
}

PixelField Together(const Drawing& drawing) {
    PixelField all(static_cast<std::size_t>(drawing.Size * drawing.Size));
    for (const Drawing::Part& part : drawing.Parts)
        for (std::size_t pixel = 0; pixel < all.size(); ++pixel)
            all[pixel] = std::max(all[pixel], part.Pixels[pixel].A);
    return all;
}

// The colour of the thin line between two parts: a dark tone of the upper one.
Color SeamColor(const Drawing::Part& part) {
    Color sum = Color::Clear;
    // Weighting by alpha keeps the faint pixels at the edge from shifting the mean colour.
    for (const Color& pixel : part.Pixels)
        sum = {sum.R + pixel.R * pixel.A, sum.G + pixel.G * pixel.A, sum.B + pixel.B * pixel.A, sum.A + pixel.A};
    const Color mean(sum.R / sum.A, sum.G / sum.A, sum.B / sum.A);
    return IsWhite(mean) ? Ink : Toned(mean, {-0.58f, 0.9f, 0, 0.1f});
}

void PaintPuffy(SdfCanvas& canvas, const Drawing& drawing, const Drawing::Part& part) {
    const Cushion cushion(CoverageOf(part), drawing.Size, part.Bevel * drawing.PixelsPerUnit);
    std::map<std::uint32_t, ToyColors> colors; // a cache; parts have only a few colours
    std::size_t index = 0;
    for (int y = 0; y < drawing.Size; ++y)
        for (int x = 0; x < drawing.Size; ++x, ++index) {
            const Color& pixel = part.Pixels[index];
            if (pixel.A <= 0) continue;
            const Color32 bytes(pixel);
            // The key leaves out alpha, so soft edge pixels share the tones of the solid pixels of
            // the same colour.
            const std::uint32_t key = static_cast<std::uint32_t>(bytes.R << 16 | bytes.G << 8 | bytes.B);
            const ToyColors& toy = colors.try_emplace(key, pixel.WithAlpha(1)).first->second;
            // The tones are opaque and alpha goes in as the coverage, so that it counts only once.
            canvas.Blend(index, toy.At(cushion.Lean(x, y), part.Gloss), pixel.A);
        }
}
} // namespace

SdfCanvas ToyPainter::Paint(const Drawing& drawing) {
    const float unit = drawing.PixelsPerUnit;
    SdfCanvas canvas(drawing.Size, drawing.Size);
    const DistanceField all(Together(drawing), drawing.Size);
    // The shadow fades out before the picture's edge.
    const auto shadow = [&](Vec2 point) {
        // Room is the distance to the nearer edge on each axis. In a picture of 320 pixels, x = 10
        // gives 160 - 150 = 10.
        const Vec2 room = static_cast<float>(drawing.Size) / 2 - glm::abs(point - static_cast<float>(drawing.Size) / 2);
        return Dusk.WithAlpha(0.34f * SmoothStep(0, 3 * unit, std::min(room.x, room.y)));
    };
    canvas.Fill(Grown{Moved{all, {0, -1.6f * unit}}, Outline * unit}, shadow, 4 * unit);
    // The silhouette is filled as a whole. The parts painted later cover its inside and leave the
    // rim as the outline.
    canvas.Fill(Grown{all, Outline * unit}, Ink, 1.2f);
    for (const Drawing::Part& part : drawing.Parts) {
        // Flat parts keep their drawn colours and get neither seam nor shading.
        if (part.Flat) {
            for (std::size_t pixel = 0; pixel < part.Pixels.size(); ++pixel)
                canvas.Blend(pixel, part.Pixels[pixel].WithAlpha(1), part.Pixels[pixel].A);
            continue;
        }
        const DistanceField own(CoverageOf(part), drawing.Size);
        // The seam goes over the earlier parts but under its own, so only a thin line around the
        // part remains.
        canvas.Fill(Grown{own, Seam * unit} & Grown{all, 0.6f * Outline * unit}, SeamColor(part), 1.2f);
        PaintPuffy(canvas, drawing, part);
    }
    return canvas;
}
