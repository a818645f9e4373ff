/*
 * Checks the noise functions, from the hash of whole coordinates up to sums of several layers and
 * Perlin noise. The hashes are pinned as exact numbers, since whatever is built from them changes
 * when they do.
 */
#include "engine/base/Noise.h"

#include <algorithm>
#include <array>
#include <gtest/gtest.h>

TEST(Noise, HashesCoordinatesTheSameOnEveryDevice) {
    constexpr struct {
        int X, Y, Seed, Hash;
    } cases[] = {{0, 0, 0, 0},
                 {1, 0, 0, 2112582102},
                 {3, 5, 77, 1236637539},
                 {-1, -2, 11, 514872951},
                 {1000000, -7, 913, 1341014455}};
    for (const auto& [x, y, seed, hash] : cases) EXPECT_EQ(Noise::Hash(x, y, seed), hash);
    EXPECT_EQ(Noise::Hash01(0, 0, 0), 0);
}

TEST(Noise, InterpolatesBetweenTheHashesOfWholeCoordinates) {
    EXPECT_FLOAT_EQ(Noise::Value(3, 5, 9), Noise::Hash01(3, 5, 9));
    // -0.5 lies midway between -1 and 0, so both hashes weigh the same, and rounding down must
    // also work below zero.
    EXPECT_FLOAT_EQ(Noise::Value(-0.5f, 2, 9), (Noise::Hash01(-1, 2, 9) + Noise::Hash01(0, 2, 9)) / 2);
    EXPECT_FLOAT_EQ(Noise::Fbm(0.3f, -4.6f, 1, 9), Noise::Value(0.3f, -4.6f, 9));
    // The second layer doubles the coordinates, adds 31 to the seed and has half the weight, hence
    // the division by 3.
    const float second = Noise::Value(0.6f, -9.2f, 9 + 31);
    EXPECT_FLOAT_EQ(Noise::Fbm(0.3f, -4.6f, 2, 9), (2 * Noise::Value(0.3f, -4.6f, 9) + second) / 3);
}

TEST(Noise, RepeatsAfterItsPeriodAlsoWhenFilledByRows) {
    const std::array xs{-3.7f, -3.0f, -0.2f, 0.0f, 1.9f, 2.2f, 40.4f};
    std::array<float, xs.size()> row;
    Noise::FbmRow(xs, 2.6f, 3, 17, 4, row);
    for (std::size_t place = 0; place < xs.size(); ++place) {
        EXPECT_FLOAT_EQ(row[place], Noise::Fbm(xs[place], 2.6f, 3, 17, 4));
        // Shifts by 4 and -8 are whole multiples of the period 4. The tolerance covers the
        // rounding of the shifted coordinates.
        EXPECT_NEAR(row[place], Noise::Fbm(xs[place] + 4, 2.6f - 8, 3, 17, 4), 1e-5);
    }
    EXPECT_NE(row[0], row[1]);
}

TEST(Noise, PerlinIsSmoothAndFillsItsRange) {
    float lowest = 1, highest = 0, last = Noise::Perlin(-20.0f, 0.37f);
    for (float x = -20.0f; x < 400.0f; x += 0.01f) {
        const float height = Noise::Perlin(x, x * 0.61f + 0.37f);
        lowest = std::min(lowest, height), highest = std::max(highest, height);
        // The first step is left out because the starting value was taken at another y.
        if (x > -20.0f) ASSERT_NEAR(height, last, 0.04f) << x;
        last = height;
    }
    EXPECT_TRUE(lowest >= 0 && lowest < 0.15f && highest <= 1 && highest > 0.85f) << lowest << " " << highest;
    EXPECT_FLOAT_EQ(Noise::Perlin(3, -8), 0.5f);
}
