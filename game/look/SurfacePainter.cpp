/*
 * Turns rows painted by a callback into two matching textures. PaintSurface gathers colours and
 * heights, stores each height in the alpha of the colour texture, and then hands the whole height
 * array to PaintNormals, which derives slopes from neighbouring heights. Both steps work on rows
 * in parallel, and each task writes only to its own row. The normals can start only when all
 * heights are in place, because every row also reads the rows below and above it.
 */
#include "game/look/SurfacePainter.h"

#include "engine/base/Math.h"
#include "engine/render/Texture.h"

#include <cmath>
#include <tbb/parallel_for.h>
#include <vector>

std::unique_ptr<Texture> PaintNormals(std::string name, std::span<const float> heights, int width, float steepness,
                                      bool repeat) {
    const int height = static_cast<int>(heights.size()) / width;
    auto texture =
        std::make_unique<Texture>(std::move(name), width, height,
                                  TextureSettings{.IsData = true, .Mips = true, .Repeat = repeat, .Slanted = true});
    const std::span<Color32> normals = texture->Pixels();
    // Beyond an edge, a repeating texture continues on the opposite side, while others reuse the
    // edge itself: with size 8, place -1 becomes 7 or 0.
    const auto neighbour = [&](int place, int size) {
        return repeat ? (place + size) % size : std::clamp(place, 0, size - 1);
    };
    tbb::parallel_for(0, height, [&](int y) {
        const auto rowAt = [&](int number) {
            return heights.data() + static_cast<std::ptrdiff_t>(neighbour(number, height)) * width;
        };
        const float *row = rowAt(y), *below = rowAt(y - 1), *above = rowAt(y + 1);
        Color32* into = normals.data() + static_cast<std::ptrdiff_t>(y) * width;
        const auto paint = [&](int x, int left, int right) {
            const float acrossSlope = (row[left] - row[right]) * steepness, upSlope = (below[x] - above[x]) * steepness;
            // Normalizes the vector (acrossSlope, upSlope, 1) and halves it in one step, so that
            // adding 0.5 maps -1..1 to 0..1. Level ground gives (0.5, 0.5, 1).
            const float half = 0.5f / std::sqrt(acrossSlope * acrossSlope + upSlope * upSlope + 1);
            into[x] = Color32(Color(acrossSlope * half + 0.5f, upSlope * half + 0.5f, half + 0.5f));
        };
        paint(0, neighbour(-1, width), neighbour(1, width));
        for (int x = 1; x < width - 1; ++x) paint(x, x - 1, x + 1);
        paint(width - 1, neighbour(width - 2, width), neighbour(width, width));
    });
    return texture;
}

SurfacePictures PaintSurface(const SurfaceRecipe& recipe,
                             const std::function<void(int, std::span<Surface>)>& paintRow) {
    // The texture is marked as data because the stone shader converts colours to light itself. That is cheaper per
    // pixel than per texel.
    auto albedo = std::make_unique<Texture>(
        recipe.Name + "Albedo", recipe.Width, recipe.Height,
        TextureSettings{.IsData = true, .Mips = true, .Repeat = recipe.Repeat, .Slanted = true});
    const std::span<Color32> colors = albedo->Pixels();
    std::vector<float> heights(colors.size());
    tbb::parallel_for(0, recipe.Height, [&](int y) {
        std::vector<Surface> row(static_cast<std::size_t>(recipe.Width));
        paintRow(y, row);
        std::size_t index = static_cast<std::size_t>(y) * row.size();
        for (const auto& [color, height] : row) {
            // HeightTo must differ from HeightFrom. With the default recipe, height 0.5 gives
            // share 0.5 and alpha 0.55 + 0.45 * 0.5 = 0.775.
            const float share = Clamp01((height - recipe.HeightFrom) / (recipe.HeightTo - recipe.HeightFrom));
            colors[index] = Color32(color.WithAlpha(recipe.LeastAlpha + (1 - recipe.LeastAlpha) * share));
            heights[index++] = height;
        }
    });
    return {std::move(albedo),
            PaintNormals(recipe.Name + "Normal", heights, recipe.Width, recipe.Steepness, recipe.Repeat)};
}
