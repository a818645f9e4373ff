#pragma once

#include "engine/base/Color.h"
#include "engine/render/Sprite.h"
#include "game/look/Shapes.h"

#include <array>
#include <functional>
#include <memory>
#include <string>
#include <vector>

// Where every picture that the game paints for itself comes from: shapes filled one over the other, with smooth edges
// and straight alpha. Row 0 is the bottom row; the middle of the first pixel is the point (0.5, 0.5).
//     SdfCanvas canvas(64, 64);
//     canvas.Fill(Shapes::Circle{{32, 32}, 28}, Color::White, 1.4f);
//     std::unique_ptr<Sprite> disc = canvas.ToSprite("Disc");
// Large areas are painted on several threads: shapes and paints may only read.
class SdfCanvas {
public:
    SdfCanvas(int width, int height); // at least one pixel each

    int Width() const { return width; }
    int Height() const { return height; }
    const std::vector<Color>& Pixels() const { return pixels; }

    // What follows paints only here, whole pixels, until the clip is cleared.
    void SetClip(Vec2 corner, Vec2 opposite);
    void ClearClip();

    // The paint is a colour, or a function that gives one for a point. The edge fades over the feather's width, half of
    // it on either side of the outline; a feather of 0 makes it hard.
    template <Shapes::Shape Shape, class Paint> void Fill(const Shape& shape, const Paint& paint, float feather = 1.0f);
    // A halo: full from a quarter of the blur inside the outline, gone at the whole blur outside.
    template <Shapes::Shape Shape> void Glow(const Shape& shape, Color color, float blur);

    // A colour over a pixel, its alpha scaled by the share that it covers.
    void Blend(std::size_t index, Color source, float coverage);

    // Its 8-bit copy. Before, colours run on into the clear pixels around them, which stay clear: no dark fringe shows
    // when the picture is scaled.
    std::unique_ptr<Texture> ToTexture(std::string name, TextureSettings settings = {});
    std::unique_ptr<Sprite> ToSprite(std::string name, SpriteBorder border = {}, float pixelsPerUnit = 100.0f);
    // The same as a part of a larger texture, which takes all of it.
    void CopyInto(Texture& texture, int left, int bottom);

private:
    static Vec2 MiddleOf(int x, int y) { return {static_cast<float>(x) + 0.5f, static_cast<float>(y) + 0.5f}; }
    std::size_t IndexOf(int x, int y) const {
        return static_cast<std::size_t>(y) * static_cast<std::size_t>(width) + static_cast<std::size_t>(x);
    }
    void SpreadColors();

    // Distances of neighbouring pixels are measured together, which compilers turn into vector code.
    using Stretch = std::array<float, 256>;
    template <class Shape> static void Measure(const Shape& shape, int x, int y, int length, Stretch& into);
    // For every stretch of a row inside the clip: its first pixel, and how many there are.
    void ForStretches(const std::function<void(int x, int y, int length)>& paint) const;

    int width, height;
    std::vector<Color> pixels;
    int clipLeft = 0, clipBottom = 0, clipRight, clipTop; // the last two lie just outside
};

inline void SdfCanvas::Blend(std::size_t index, Color source, float coverage) {
    const float alpha = source.A * coverage;
    if (alpha <= 0.0001f) return;
    Color& pixel = pixels[index];
    const float kept = (1.0f - alpha) * pixel.A, sum = alpha + kept;
    pixel = {(source.R * alpha + pixel.R * kept) / sum, (source.G * alpha + pixel.G * kept) / sum,
             (source.B * alpha + pixel.B * kept) / sum, sum};
}

template <class Shape> void SdfCanvas::Measure(const Shape& shape, int x, int y, int length, Stretch& into) {
    const auto kept = shape; // which the writes below can't reach
    for (int pixel = 0; pixel < length; ++pixel) into[static_cast<std::size_t>(pixel)] = kept(MiddleOf(x + pixel, y));
}

template <Shapes::Shape Shape, class Paint>
void SdfCanvas::Fill(const Shape& shape, const Paint& paint, float feather) {
    ForStretches([&](int left, int y, int length) {
        Stretch distances;
        Measure(shape, left, y, length, distances);
        for (int x = left; x < left + length; ++x) {
            const float distance = distances[static_cast<std::size_t>(x - left)];
            if (distance >= feather * 0.5f) continue;
            const float coverage = Clamp01(0.5f - distance / std::max(feather, 0.0001f));
            if constexpr (std::convertible_to<Paint, Color>)
                Blend(IndexOf(x, y), paint, coverage);
            else
                Blend(IndexOf(x, y), paint(MiddleOf(x, y)), coverage);
        }
    });
}

template <Shapes::Shape Shape> void SdfCanvas::Glow(const Shape& shape, Color color, float blur) {
    ForStretches([&](int left, int y, int length) {
        Stretch distances;
        Measure(shape, left, y, length, distances);
        for (int x = left; x < left + length; ++x) {
            const float distance = distances[static_cast<std::size_t>(x - left)];
            if (distance < blur) Blend(IndexOf(x, y), color, Shapes::SmoothStep(blur, -0.25f * blur, distance));
        }
    });
}
