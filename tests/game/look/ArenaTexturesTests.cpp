/*
 * Compares painted arena textures with the functions that compute them, and checks the shape those
 * functions describe. The floor is sampled at single pixels against its pixel function, its
 * grooves by average height, and the wall at both ends of its period. The last test works out by
 * hand how a row of heights becomes the colours of a normal map.
 */
#include "game/look/ArenaTextures.h"

#include "engine/base/Statics.h"
#include "engine/render/Texture.h"
#include "game/look/SurfacePainter.h"

#include <array>
#include <gtest/gtest.h>

namespace {
// Radii of the seams between the rings of stones, from the outside in. The groove test relies on
// 5.5 and 7.5 being among them and on 5.75 lying between two.
constexpr std::array Rings{7.5f, 6.5f, 5.5f, 4.5f, 3.5f, 2.6f};
} // namespace

TEST(ArenaTextures, PaintsTheFloorOnceFromItsPixelFunction) {
    const Texture& floor = ArenaTextures::FloorAlbedo(Rings);
    for (const Int2 pixel : {Int2(512, 512), {700, 512}, {512, 150}, {300, 800}, {60, 512}, {3, 3}}) {
        // The half moves from the corner of a pixel to its centre. The result runs from -1 to 1
        // across the texture before it is scaled: pixel 3 gives 3.5 / 1024 * 2 - 1, about -0.993.
        const Vec2 world = ((Vec2(pixel) + 0.5f) / 1024.0f * 2.0f - 1.0f) * ArenaTextures::FloorExtent;
        const auto [color, height] = ArenaTextures::FloorPixel(world, Rings);
        // Alpha carries the height: up to 0.35 it stays at 0.55, then it rises in a straight line
        // to 1 at height 1. A height of 0.675 gives 0.775.
        const Color32 wanted(color.WithAlpha(0.55f + 0.45f * Clamp01((height - 0.35f) / 0.65f)));
        EXPECT_EQ(floor.Pixels()[static_cast<std::size_t>(pixel.y * 1024 + pixel.x)], wanted) << pixel.x;
    }
    constexpr std::array Others{5.0f, 2.0f};
    // The floor is painted for the first rings asked for; later calls get the same texture even
    // with other rings.
    EXPECT_EQ(&ArenaTextures::FloorAlbedo(Others), &floor);
    EXPECT_TRUE(ArenaTextures::FloorNormal(Others).Settings().IsData);
    Statics::ResetAll();
}

TEST(ArenaTextures, CarvesGroovesBetweenStones) {
    const auto heightAt = [](float radius, float turn) {
        return ArenaTextures::FloorPixel(radius * Vec2(std::cos(turn), std::sin(turn)), Rings).Height;
    };
    // Sums over about 60 directions, so a single uneven stone or joint cannot decide the test. The
    // limits below therefore ask for a mean difference of 0.4 and 0.5.
    float seams = 0, stones = 0, lip = 0;
    for (float turn = 0; turn < 6; turn += 0.1f) {
        seams += heightAt(5.5f, turn);
        stones += heightAt(5.75f, turn);
        lip += heightAt(7.5f, turn);
    }
    EXPECT_LT(seams, stones - 60 * 0.4f);
    EXPECT_LT(lip, stones - 60 * 0.5f);
}

TEST(ArenaTextures, RepeatsTheWallWithoutASeam) {
    for (const float up : {0.1f, 0.7f, 1.3f, 1.95f}) {
        // The wall repeats after 4 units, so both points must look alike or a line would show
        // where two copies meet.
        const Surface left = ArenaTextures::WallPixel({0, up}), right = ArenaTextures::WallPixel({4, up});
        EXPECT_NEAR(left.Height, right.Height, 1e-4);
        EXPECT_NEAR(left.Color.G, right.Color.G, 1e-4);
    }
}

TEST(SurfacePainter, TurnsHeightsIntoNormals) {
    const std::vector<float> flat(12, 0.7f);
    const auto even = PaintNormals("Flat", flat, 4, 3, false);
    for (const Color32& pixel : even->Pixels()) EXPECT_EQ(pixel, Color32(128, 128, 255));

    // Heights that rise to the right face left. When the texture repeats, the drop from its end to its start faces
    // right.
    const std::vector<float> slope{0, 1, 2, 3};
    const auto ending = PaintNormals("Slope", slope, 4, 0.5f, false),
               repeating = PaintNormals("Slope", slope, 4, 0.5f, true);
    // The neighbours differ by 2, times 0.5 makes a slope of 1 and the normal (-1, 0, 1) / 1.414.
    // Mapped from -1..1 to 0..255, that is 37, 128, 218.
    EXPECT_EQ(ending->Pixels()[1], Color32(37, 128, 218));
    EXPECT_EQ(ending->Pixels()[0], Color32(70, 128, 242)); // beyond its edge, the height stays constant
    EXPECT_EQ(repeating->Pixels()[0], Color32(218, 128, 218));
}
