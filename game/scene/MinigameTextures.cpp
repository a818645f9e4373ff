#include "game/scene/MinigameTextures.h"

#include "engine/base/Noise.h"
#include "engine/base/Random.h"
#include "engine/base/Statics.h"
#include "engine/render/Texture.h"
#include "game/look/Shapes.h"
#include "game/look/SurfacePainter.h"

#include <array>
#include <vector>

using Shapes::Length;
using Shapes::SmoothStep;

namespace {
constexpr int TileSize = 512, PitchWidth = 1024; // pixels

SurfacePictures pavers, sand, pitch;
Rect pitchArea;
const Statics::Entry reset{&MinigameTextures::ResetStatics};

constexpr Color operator*(Color color, float light) {
    return {color.R * light, color.G * light, color.B * light, color.A};
}

using NoiseRow = std::array<float, TileSize>;

// Positions of the pixel centres in a texture that covers this many units.
NoiseRow Places(float units) {
    NoiseRow places;
    for (std::size_t pixel = 0; pixel < TileSize; ++pixel)
        places[pixel] = (static_cast<float>(pixel) + 0.5f) / TileSize * units;
    return places;
}

// One row of paving slabs. Its last slab crosses the texture's right edge and continues at the left one.
struct SlabRow {
    float Bottom, Top;
    std::vector<float> Cuts; // left edges of the slabs, then the right edge of the last one
};

std::vector<SlabRow> LaySlabs() {
    constexpr float Heights[] = {1.05f, 0.9f, 1.1f, 0.95f};
    std::vector<SlabRow> rows;
    float bottom = 0;
    for (const float height : Heights) {
        SeededRandom chance(static_cast<int>(rows.size()) * 13 + 77);
        const auto draw = [&] { return static_cast<float>(chance.NextDouble()); };
        const float first = 1.2f * draw(), last = first + MinigameTextures::PaverTile;
        SlabRow& row = rows.emplace_back(SlabRow{bottom, bottom + height, {first}});
        for (float cut = first + 0.85f + 0.75f * draw(); cut <= last - 0.7f; cut += 0.85f + 0.75f * draw())
            row.Cuts.push_back(cut);
        row.Cuts.push_back(last);
        bottom += height;
    }
    return rows;
}

// Distance from a point inside a slab to the slab's edge, which has round corners. toEdges holds the distances to the
// nearest side in x and y.
float SlabEdge(Vec2 toEdges) {
    constexpr float Corner = 0.09f;
    const Vec2 past = Corner - toEdges;
    return past.x > 0 && past.y > 0 ? Corner - Length(past) : std::min(toEdges.x, toEdges.y);
}

constexpr Color SlabColors[] = {{0.88f, 0.78f, 0.63f}, {0.83f, 0.74f, 0.62f}, {0.90f, 0.82f, 0.70f},
                                {0.80f, 0.72f, 0.64f}, {0.86f, 0.76f, 0.66f}, {0.78f, 0.74f, 0.68f}};

struct PaverNoise {
    float Mottling, Grain, Moss;
};

Surface PaintPaver(Vec2 place, std::span<const SlabRow> rows, const PaverNoise& noise) {
    int rowNumber = 0;
    while (rowNumber + 1 < static_cast<int>(rows.size()) && place.y >= rows[static_cast<std::size_t>(rowNumber)].Top)
        ++rowNumber;
    const SlabRow& row = rows[static_cast<std::size_t>(rowNumber)];
    if (place.x < row.Cuts.front()) place.x += MinigameTextures::PaverTile;
    std::size_t cut = 0;
    while (cut + 2 < row.Cuts.size() && place.x >= row.Cuts[cut + 1]) ++cut;

    const Vec2 low(row.Cuts[cut], row.Bottom), high(row.Cuts[cut + 1], row.Top), middle = (low + high) * 0.5f;
    const float edge = SlabEdge(glm::min(place - low, high - place));
    const int slab = static_cast<int>(cut) + 31 * rowNumber;
    const float tone = Noise::Hash01(slab, 7, 11);
    const Vec2 tilt(Noise::Hash01(slab, 3, 5) - 0.5f, Noise::Hash01(slab, 9, 5) - 0.5f);

    const float bevel = SmoothStep(0.012f, 0.075f, edge);
    Color color = SlabColors[(7 * slab + 3) % 6]
                  * ((0.92f + 0.14f * tone) * (0.9f + 0.2f * noise.Mottling) * (0.97f + 0.06f * noise.Grain)
                     * (0.82f + 0.18f * SmoothStep(0.02f, 0.14f, edge)));
    const float top = 0.62f + 0.08f * glm::dot(place - middle, tilt) + 0.12f * (noise.Mottling - 0.5f);
    float height = 0.12f + (top - 0.12f) * bevel;

    if (tone > 0.7f) {
        const float line = Noise::Fbm(place.x * 2.2f + static_cast<float>(slab), place.y * 2.2f, 3, 77);
        const float crack = bevel * (1 - SmoothStep(0.004f, 0.014f, std::abs(line - 0.5f)));
        color = color * (1 - 0.38f * crack);
        height -= 0.18f * crack;
    }
    if (bevel < 1) {
        const float moss = SmoothStep(0.45f, 0.62f, noise.Moss);
        color = Lerp(Color(0.42f - 0.09f * moss, 0.37f + 0.13f * moss, 0.31f - 0.11f * moss), color, bevel);
    }
    return {color, height};
}

const SurfacePictures& Pavers() {
    if (pavers.Albedo) return pavers;
    constexpr Noise::Layer Mottling{6, {0, 0}, 4, 401, 24}, Moss{3, {0, 0}, 3, 902, 12};
    const std::vector<SlabRow> rows = LaySlabs();
    const NoiseRow places = Places(MinigameTextures::PaverTile);
    const SurfaceRecipe recipe{.Name = "Paver",
                               .Width = TileSize,
                               .Height = TileSize,
                               .Repeat = true,
                               .Steepness = 2.2f,
                               .HeightFrom = 0.3f,
                               .HeightTo = 0.9f};
    pavers = PaintSurface(recipe, [&](int y, std::span<Surface> row) {
        const float up = places[static_cast<std::size_t>(y)];
        NoiseRow mottling, moss;
        Mottling.Row(places, up, mottling);
        Moss.Row(places, up, moss);
        for (std::size_t x = 0; x < TileSize; ++x)
            row[x] =
                PaintPaver({places[x], up}, rows, {mottling[x], Noise::Hash01(static_cast<int>(x), y, 913), moss[x]});
    });
    return pavers;
}

// Shells and pebbles lie in some cells of a grid. They may reach into neighbouring cells.
constexpr int ShellCells = 9; // cells along each side of the texture

void AddShells(Vec2 place, Surface& surface) {
    const Vec2 cell = glm::floor(place);
    for (int down = -1; down <= 1; ++down)
        for (int aside = -1; aside <= 1; ++aside) {
            const Vec2 corner = cell + Vec2(aside, down);
            const int x = Noise::Wrap(static_cast<int>(corner.x), ShellCells);
            const int y = Noise::Wrap(static_cast<int>(corner.y), ShellCells);
            const float kind = Noise::Hash01(x, y, 71);
            if (kind > 0.45f) continue;
            const Vec2 center = corner + 0.2f + 0.6f * Vec2(Noise::Hash01(x, y, 72), Noise::Hash01(x, y, 73));
            const float off = Length(place - center) / (0.06f + 0.07f * Noise::Hash01(x, y, 74));
            if (off >= 1) continue;
            const Color color = kind < 0.12f   ? Color(1, 0.72f, 0.74f)
                                : kind < 0.25f ? Color(0.98f, 0.96f, 0.92f)
                                               : Color(0.66f, 0.6f, 0.55f);
            const float bulge = std::sqrt(1 - off * off);
            surface.Color = Lerp(surface.Color, color * (0.8f + 0.25f * bulge), SmoothStep(0, 1, (1 - off) * 4));
            surface.Height = std::max(surface.Height, 0.6f + 0.18f * bulge);
        }
}

const SurfacePictures& Sand() {
    if (sand.Albedo) return sand;
    constexpr Noise::Layer Bends{4, {0, 0}, 3, 51, 4}, Mottling{3, {0, 0}, 3, 64, 3};
    constexpr Color Trough{0.86f, 0.74f, 0.54f}, Crest{1, 0.93f, 0.76f}, Dry{0.97f, 0.87f, 0.66f};
    const NoiseRow places = Places(1);
    const SurfaceRecipe recipe{.Name = "Sand",
                               .Width = TileSize,
                               .Height = TileSize,
                               .Repeat = true,
                               .Steepness = 2.6f,
                               .HeightFrom = 0.05f,
                               .HeightTo = 0.65f};
    sand = PaintSurface(recipe, [&](int y, std::span<Surface> row) {
        const float up = places[static_cast<std::size_t>(y)];
        NoiseRow bends, mottling;
        Bends.Row(places, up, bends);
        Mottling.Row(places, up, mottling);
        for (std::size_t x = 0; x < TileSize; ++x) {
            const float wave = std::sin(Tau * (7 * places[x] + 3 * up + (bends[x] - 0.5f) * 1.6f));
            const float ripple = wave > 0 ? std::pow(wave, 0.7f) : 0.6f * wave; // steep crests, flat troughs
            const float grain = Noise::Hash01(static_cast<int>(x), y, 3301);
            row[x].Color = Lerp(Lerp(Trough, Crest, 0.5f + 0.35f * ripple), Dry, 0.35f)
                           * ((0.94f + 0.1f * mottling[x]) * (0.96f + 0.08f * grain));
            row[x].Height = 0.55f + 0.07f * ripple + (mottling[x] - 0.5f) * 0.12f + (grain - 0.5f) * 0.05f;
            AddShells(Vec2(places[x], up) * static_cast<float>(ShellCells), row[x]);
        }
    });
    return sand;
}

// A football field with its white lines. Half is half the field's length and width, Goal is half a goal's width.
struct Field {
    Vec2 Half;
    float Goal;

    // How much white paint covers a place, from 0 to 1. There is none outside the field.
    float PaintAt(Vec2 place) const {
        const float x = std::abs(place.x), y = std::abs(place.y), fromCentre = Length(place);
        if (x > Half.x + 0.1f || y > Half.y + 0.1f) return 0;
        const float toBack = Half.x - x, penaltySide = Goal + 2.2f, goalSide = Goal + 0.7f;
        float line = std::min({std::abs(toBack), std::abs(y - Half.y), x, std::abs(fromCentre - 2.4f),
                               std::abs(Length({toBack, y - Half.y}) - 0.7f)});
        // The boxes in front of the goals.
        if (y <= penaltySide) line = std::min(line, std::abs(toBack - 3.2f));
        if (toBack <= 3.2f) line = std::min(line, std::abs(y - penaltySide));
        if (y <= goalSide) line = std::min(line, std::abs(toBack - 1.4f));
        if (toBack <= 1.4f) line = std::min(line, std::abs(y - goalSide));
        line = std::max({line, -toBack, y - Half.y}); // lines end at the field's border
        const float spot = std::min(fromCentre, Length({toBack - 2.2f, y}));
        return std::max(1 - SmoothStep(0.05f, 0.08f, line), 1 - SmoothStep(0.11f, 0.15f, spot));
    }
};

Surface PaintPitch(Vec2 place, const Field& field, float mottling, float grain) {
    constexpr Color Light{0.47f, 0.78f, 0.3f}, Dark{0.37f, 0.67f, 0.24f}, White{0.97f, 0.98f, 0.95f};
    const int stripe = static_cast<int>(std::floor((place.x + field.Half.x) / (field.Half.x / 5)));
    const float paint = field.PaintAt(place);
    const float grass = 0.5f + (mottling - 0.5f) * 0.18f + (grain - 0.5f) * 0.12f;
    Color color = (stripe % 2 == 0 ? Light : Dark) * ((0.9f + 0.18f * mottling) * (0.93f + 0.12f * grain));
    color = Lerp(color, White * (0.95f + 0.05f * grain), 0.95f * paint);
    if (std::abs(place.x) > field.Half.x + 0.1f || std::abs(place.y) > field.Half.y + 0.1f) color = color * 0.9f;

    // The grass is worn in front of the goals.
    const float fromGoal = std::abs(place.x) - field.Half.x + 0.8f;
    const float wear =
        (1 - paint) * 0.45f * SmoothStep(2.2f, 0.4f, std::sqrt(0.5f * place.y * place.y + fromGoal * fromGoal));
    color = Lerp(color, Color(0.62f, 0.6f, 0.38f) * (0.9f + 0.2f * mottling), wear);
    return {color, grass + (0.56f - grass) * Clamp01(0.8f * paint)};
}

SurfacePictures PaintPitch(const Field& field, const Rect& area) {
    constexpr Noise::Layer Mottling{1.6f, {0, 0}, 4, 2211};
    const int height = RoundToInt(area.Height * PitchWidth / area.Width);
    const SurfaceRecipe recipe{.Name = "Pitch",
                               .Width = PitchWidth,
                               .Height = height,
                               .Steepness = 1.4f,
                               .HeightFrom = -0.05f,
                               .HeightTo = 0.55f};
    std::array<float, PitchWidth> places;
    for (std::size_t pixel = 0; pixel < PitchWidth; ++pixel)
        places[pixel] = area.X + (static_cast<float>(pixel) + 0.5f) / PitchWidth * area.Width;
    return PaintSurface(recipe, [&](int y, std::span<Surface> row) {
        const float up = area.Y + (static_cast<float>(y) + 0.5f) / static_cast<float>(height) * area.Height;
        std::array<float, PitchWidth> mottling;
        Mottling.Row(places, up, mottling);
        for (std::size_t x = 0; x < PitchWidth; ++x)
            row[x] = PaintPitch({places[x], up}, field, mottling[x], Noise::Hash01(static_cast<int>(x), y, 2207));
    });
}
} // namespace

Texture& MinigameTextures::PaverAlbedo() { return *Pavers().Albedo; }
Texture& MinigameTextures::PaverNormal() { return *Pavers().Normal; }
Texture& MinigameTextures::SandAlbedo() { return *Sand().Albedo; }
Texture& MinigameTextures::SandNormal() { return *Sand().Normal; }

MinigameTextures::PitchPictures MinigameTextures::Pitch(Vec2 half, Vec2 margin, float goalHalfWidth) {
    const Rect area = Rect::FromCorners(-half - margin, half + margin);
    if (!pitch.Albedo || pitchArea != area) {
        pitch = PaintPitch({half, goalHalfWidth}, area);
        pitchArea = area;
    }
    return {*pitch.Albedo, *pitch.Normal, area};
}

void MinigameTextures::ResetStatics() {
    for (SurfacePictures* pictures : {&pavers, &sand, &pitch}) *pictures = {};
}
