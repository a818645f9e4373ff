#pragma once

#include "engine/base/Color.h"
#include "engine/render/Sprite.h"
#include "game/look/Shapes.h"

#include <array>
#include <functional>
#include <memory>
#include <string>
#include <vector>

// Paints the game's generated pictures: shapes filled on top of each other, with smooth edges and straight (not
// premultiplied) alpha. Row 0 is the bottom row. The centre of the first pixel is at (0.5, 0.5).
//     SdfCanvas canvas(64, 64);
//     canvas.Fill(Shapes::Circle{{32, 32}, 28}, Color::White, 1.4f);
//     std::unique_ptr<Sprite> disc = canvas.ToSprite("Disc");
// Large areas are painted on several threads, so shapes and paints must not modify anything.
class SdfCanvas {
public:
    SdfCanvas(int width, int height); // creates a canvas of this size in pixels, at least 1 x 1

    int Width() const { return width; }
    int Height() const { return height; }
    const std::vector<Color>& Pixels() const { return pixels; }

    // Limits painting to this rectangle, rounded to whole pixels, until ClearClip.
    void SetClip(Vec2 corner, Vec2 opposite);
    void ClearClip();

    // The paint is a colour, or a function that returns the colour of a point. The edge fades over the width of the
    // feather, half of it on each side of the outline. A feather of 0 makes a hard edge.
    template <Shapes::Shape Shape, class Paint> void Fill(const Shape& shape, const Paint& paint, float feather = 1.0f);
    // Paints a halo. It begins to fade inside the outline, at a quarter of the blur, and ends at the full blur outside.
    template <Shapes::Shape Shape> void Glow(const Shape& shape, Color color, float blur);

    // Paints a colour over a pixel. Coverage scales its alpha.
    void Blend(std::size_t index, Color source, float coverage);

    // Converts the picture to 8 bits. Transparent pixels first take the colours next to them, so that no dark fringe
    // appears when the picture is scaled.
    std::unique_ptr<Texture> ToTexture(std::string name, TextureSettings settings = {});
    std::unique_ptr<Sprite> ToSprite(std::string name, SpriteBorder border = {}, float pixelsPerUnit = 100.0f);
    // Copies the picture to a part of a larger texture, replacing what is there.
    void CopyInto(Texture& texture, int left, int bottom);

private:
    static Vec2 MiddleOf(int x, int y) { return {static_cast<float>(x) + 0.5f, static_cast<float>(y) + 0.5f}; }
    std::size_t IndexOf(int x, int y) const {
        return static_cast<std::size_t>(y) * static_cast<std::size_t>(width) + static_cast<std::size_t>(x);
    }
    void SpreadColors();

    // Computes a shape's distance for many neighbouring pixels at once, which compilers turn into vector code.
    using Stretch = std::array<float, 256>;
    template <class Shape> static void Measure(const Shape& shape, int x, int y, int length, Stretch& into);
    // Calls paint for each run of pixels inside the clip, with its first pixel and its length.
    void ForStretches(const std::function<void(int x, int y, int length)>& paint) const;

    int width, height;
    std::vector<Color> pixels;
    int clipLeft = 0, clipBottom = 0, clipRight, clipTop; // clip rectangle; right and top are exclusive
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
    const auto kept = shape; // a local copy of the shape, which can't share memory with the output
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
