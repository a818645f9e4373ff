#include "game/look/SdfCanvas.h"

#include "engine/render/Texture.h"

#include <tbb/parallel_for.h>

namespace {
constexpr int ParallelPixels = 16384; // smaller areas are done before other threads have woken up

template <class PaintRow> void ForRows(int from, int end, int rowLength, const PaintRow& paint) {
    if ((end - from) * rowLength >= ParallelPixels)
        tbb::parallel_for(from, end, paint);
    else
        for (int y = from; y < end; ++y) paint(y);
}

// Colours of neighbours. Clear pixels that took a colour before count a quarter.
struct Mix {
    float R = 0, G = 0, B = 0, Weight = 0;

    void Add(const Color& pixel) {
        const float weight = IsVisible(pixel) ? 1.0f : pixel.R + pixel.G + pixel.B > 0.0f ? 0.25f : 0.0f;
        R += pixel.R * weight;
        G += pixel.G * weight;
        B += pixel.B * weight;
        Weight += weight;
    }
    static bool IsVisible(const Color& pixel) { return pixel.A > 0.002f; }
};
Mix operator+(const Mix& a, const Mix& b) { return {a.R + b.R, a.G + b.G, a.B + b.B, a.Weight + b.Weight}; }

// Clear pixels take the colour of those around them and stay clear.
template <class Pixel> void SpreadColors(const std::vector<Color>& from, int width, int height, std::span<Pixel> into) {
    ForRows(0, height, width, [&](int y) {
        const auto column = [&](int x) {
            Mix mix;
            if (x >= width) return mix;
            for (int row = std::max(y - 1, 0); row <= std::min(y + 1, height - 1); ++row)
                mix.Add(from[static_cast<std::size_t>(row * width + x)]);
            return mix;
        };
        Mix left, middle = column(0);
        for (int x = 0; x < width; ++x) {
            const Mix right = column(x + 1), around = left + middle + right;
            const auto index = static_cast<std::size_t>(y * width + x);
            Color pixel = from[index];
            if (!Mix::IsVisible(pixel) && around.Weight > 0.0f)
                pixel = {around.R / around.Weight, around.G / around.Weight, around.B / around.Weight, 0.0f};
            into[index] = Pixel(pixel);
            left = middle;
            middle = right;
        }
    });
}
} // namespace

SdfCanvas::SdfCanvas(int w, int h)
    : width(std::max(w, 1)),
      height(std::max(h, 1)),
      pixels(static_cast<std::size_t>(width) * static_cast<std::size_t>(height), Color::Clear),
      clipRight(width),
      clipTop(height) {}

void SdfCanvas::SetClip(Vec2 corner, Vec2 opposite) {
    const auto within = [](float edge, int size) {
        return static_cast<int>(Clamp(edge, 0.0f, static_cast<float>(size)));
    };
    clipLeft = within(std::floor(std::min(corner.x, opposite.x)), width);
    clipRight = within(std::ceil(std::max(corner.x, opposite.x)), width);
    clipBottom = within(std::floor(std::min(corner.y, opposite.y)), height);
    clipTop = within(std::ceil(std::max(corner.y, opposite.y)), height);
}

void SdfCanvas::ClearClip() {
    clipLeft = clipBottom = 0;
    clipRight = width;
    clipTop = height;
}

void SdfCanvas::ForStretches(const std::function<void(int, int, std::size_t)>& paint) const {
    ForRows(clipBottom, clipTop, clipRight - clipLeft, [&](int y) {
        for (int x = clipLeft; x < clipRight; x += static_cast<int>(StretchLength))
            paint(x, y, std::min(static_cast<std::size_t>(clipRight - x), StretchLength));
    });
}

std::unique_ptr<Texture> SdfCanvas::ToTexture(std::string name, bool mips, bool repeat) const {
    auto texture =
        std::make_unique<Texture>(std::move(name), width, height, TextureSettings{.Mips = mips, .Repeat = repeat});
    std::vector<Color> spread(pixels.size());
    SpreadColors<Color>(pixels, width, height, spread);
    SpreadColors<Color32>(spread, width, height, texture->Pixels());
    return texture;
}

std::unique_ptr<Sprite> SdfCanvas::ToSprite(std::string name, SpriteBorder border, float pixelsPerUnit) const {
    auto texture = ToTexture(name, false);
    return std::make_unique<Sprite>(std::move(name), std::move(texture), pixelsPerUnit, border);
}
