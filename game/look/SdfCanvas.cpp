/*
 * Keeps a picture as float colours, decides which pixels a fill may touch, and turns the result
 * into 8-bit textures and sprites. The painting templates in the header get their pixels from
 * ForStretches, which cuts the clip rectangle into short runs. ToSprite builds on ToTexture, and
 * ToTexture on CopyInto, which calls SpreadColors first and so changes the canvas itself:
 * transparent pixels near a colour take it on, with an alpha of 0.
 */
#include "game/look/SdfCanvas.h"

#include "engine/render/Texture.h"

#include <tbb/parallel_for.h>

namespace {
constexpr int ParallelPixels = 16384; // smallest area, in pixels, that is worth painting on several threads

// The values are indices into Weights. Blank must stay 0, because SpreadColors joins tints with |
// to see whether there is colour nearby. Tinted pixels have a colour but next to no alpha, like
// those that an earlier pass has filled.
enum Tint : std::uint8_t { Blank, Tinted, Visible };
Tint TintOf(const Color& pixel) {
    return pixel.A > 0.002f ? Visible : pixel.R + pixel.G + pixel.B > 0.0f ? Tinted : Blank;
}
} // namespace

SdfCanvas::SdfCanvas(int w, int h)
    : width(std::max(w, 1)),
      height(std::max(h, 1)),
      pixels(static_cast<std::size_t>(width) * static_cast<std::size_t>(height), Color::Clear),
      clipRight(width),
      clipTop(height) {}

// Takes the corners in any order and rounds outward: on a canvas 64 wide, -3.2 to 10.1 becomes 0
// to 11. A rectangle outside the canvas, such as 70 to 80, becomes 64 to 64, so nothing is
// painted.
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

void SdfCanvas::ForStretches(const std::function<void(int, int, int)>& paint) const {
    constexpr int Longest = std::tuple_size_v<Stretch>;
    const auto paintRow = [&](int y) {
        for (int x = clipLeft; x < clipRight; x += Longest) paint(x, y, std::min(clipRight - x, Longest));
    };
    if ((clipRight - clipLeft) * (clipTop - clipBottom) >= ParallelPixels)
        tbb::parallel_for(clipBottom, clipTop, paintRow);
    else
        for (int y = clipBottom; y < clipTop; ++y) paintRow(y);
}

// Gives transparent pixels the average colour of their neighbours. Neighbours that are transparent too count only a
// quarter.
void SdfCanvas::SpreadColors() {
    std::vector<Tint> tints(pixels.size());
    std::transform(pixels.begin(), pixels.end(), tints.begin(), TintOf);
    const auto meanAround = [&](int x, int y) {
        constexpr float Weights[] = {0.0f, 0.25f, 1.0f};
        Color sum = Color::Clear; // weighted sum of colours; its alpha holds the sum of the weights
        for (int row = std::max(y - 1, 0); row <= std::min(y + 1, height - 1); ++row)
            for (int column = std::max(x - 1, 0); column <= std::min(x + 1, width - 1); ++column) {
                const std::size_t index = IndexOf(column, row);
                const Color& color = pixels[index];
                const float weight = Weights[tints[index]];
                sum = {sum.R + color.R * weight, sum.G + color.G * weight, sum.B + color.B * weight, sum.A + weight};
            }
        // The sum of the weights is not 0 here, because meanAround is only called if the pixel or
        // a neighbour isn't Blank.
        return Color(sum.R / sum.A, sum.G / sum.A, sum.B / sum.A, 0.0f);
    };

    // New colours wait here until the scan is over. Written at once, they would leak into the
    // means of later pixels.
    std::vector<std::pair<std::size_t, Color>> taken;
    // By column: not 0 if this row or one next to it has colour there.
    std::vector<std::uint8_t> columns(static_cast<std::size_t>(width) + 2);
    for (int y = 0; y < height; ++y) {
        const auto rowAt = [&](int row) { return &tints[IndexOf(0, std::clamp(row, 0, height - 1))]; };
        const Tint *below = rowAt(y - 1), *row = rowAt(y), *above = rowAt(y + 1);
        for (int x = 0; x < width; ++x) columns[static_cast<std::size_t>(x) + 1] = below[x] | row[x] | above[x];
        for (int x = 0; x < width; ++x) {
            // columns has an empty entry at both ends, so near[0] to near[2] stand for columns x -
            // 1 to x + 1, even at the edges.
            const std::uint8_t* near = &columns[static_cast<std::size_t>(x)];
            if (row[x] != Visible && (near[0] | near[1] | near[2])) taken.push_back({IndexOf(x, y), meanAround(x, y)});
        }
    }
    for (const auto& [index, color] : taken) pixels[index] = color;
}

void SdfCanvas::CopyInto(Texture& texture, int left, int bottom) {
    // Each pass widens the coloured margin by one pixel, so two passes give two.
    SpreadColors();
    SpreadColors();
    const std::span<Color32> target = texture.Pixels();
    for (int y = 0; y < height; ++y) {
        const auto row = pixels.begin() + static_cast<std::ptrdiff_t>(y) * width;
        const auto into = target.begin() + static_cast<std::ptrdiff_t>(bottom + y) * texture.Width() + left;
        std::transform(row, row + width, into, [](const Color& pixel) { return Color32(pixel); });
    }
}

std::unique_ptr<Texture> SdfCanvas::ToTexture(std::string name, TextureSettings settings) {
    auto texture = std::make_unique<Texture>(std::move(name), width, height, settings);
    CopyInto(*texture, 0, 0);
    return texture;
}

std::unique_ptr<Sprite> SdfCanvas::ToSprite(std::string name, SpriteBorder border, float pixelsPerUnit) {
    auto texture = ToTexture(name);
    return std::make_unique<Sprite>(std::move(name), std::move(texture), pixelsPerUnit, border);
}
