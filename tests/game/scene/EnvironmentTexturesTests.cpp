/*
 * Checks the painted surroundings and the water noise by reading single pixels and colours. The
 * sun is tested by painting the same direction with and without it, the stored picture by decoding
 * a few places, and the noise by comparing opposite edges.
 */
#include "game/scene/EnvironmentTextures.h"

#include "engine/render/Texture.h"

#include <glm/gtc/packing.hpp>
#include <gtest/gtest.h>

TEST(EnvironmentTextures, IsBrightOnlyTowardTheSun) {
    const Vec3 toSun = Normalized(Vec3(0.3f, 0.8f, -0.2f));
    const Color with = EnvironmentTextures::Paint(toSun, 2, toSun),
                without = EnvironmentTextures::Paint(toSun, 2, Vec3(0.0f));
    // The difference leaves just the sun's share, so changes to the sky behind it do not matter
    // here. Red gains more than blue, which makes the sun warm.
    EXPECT_NEAR(with.R - without.R, 40.57f, 0.01f);
    EXPECT_NEAR(with.B - without.B, 33.27f, 0.01f);
}

TEST(EnvironmentTextures, StoresItsSurroundingsAsLight) {
    const auto texture = EnvironmentTextures::CreateEnvironment({0, 1, 1});
    const auto light = [&](int x, int y) {
        // A row has 256 pixels of four half floats. Rows count upward: 40 is below the horizon and
        // 120 is in the sky.
        const auto index = static_cast<std::size_t>(y * 256 + x) * 4;
        const std::span<std::uint16_t> halves = texture->Halves();
        return Vec3(glm::unpackHalf1x16(halves[index]), glm::unpackHalf1x16(halves[index + 1]),
                    glm::unpackHalf1x16(halves[index + 2]));
    };
    EXPECT_GT(light(128, 95).x, 10);               // the sun, halfway up in the direction +z
    EXPECT_GT(light(0, 120).z, light(0, 120).x);   // blue sky above
    EXPECT_GT(light(200, 40).x, light(200, 40).z); // warm cliffs below
    EXPECT_LT(light(200, 40).x, 0.65f);            // stored as light, which is darker than the display colour
    EXPECT_TRUE(texture->Settings().AcrossOnly);
}

TEST(EnvironmentTextures, RepeatsItsWavesWithoutASeam) {
    const auto texture = EnvironmentTextures::CreateWaterNoise();
    const auto height = [&](int x, int y) { return texture->Pixels()[static_cast<std::size_t>(y * 256 + x)].A; };
    int lowest = 255, highest = 0;
    for (int place = 0; place < 256; ++place) {
        // Neighbouring tiles put column 255 beside column 0, and row 255 beside row 0, so a large
        // step in height would show as a line.
        EXPECT_NEAR(height(255, place), height(0, place), 25) << place;
        EXPECT_NEAR(height(place, 255), height(place, 0), 25) << place;
        lowest = std::min<int>(lowest, height(place, 99));
        highest = std::max<int>(highest, height(place, 99));
    }
    // Without this, a flat picture would pass the comparison of the edges.
    EXPECT_GT(highest - lowest, 70);
}
