/*
 * Compares the fast rounding functions with the standard library, including ties, which go to the
 * even number: 2.5 gives 2.
 */
#include "engine/base/Math.h"

#include <cmath>
#include <gtest/gtest.h>

TEST(Math, FastRoundingMatchesTheLibrary) {
    for (const float value : {-3.0f, -0.5f, 0.0f, 0.5f, 1.5f, 2.5f, 2.51f, 1999999.5f}) {
        EXPECT_EQ(FastFloor(value), std::floor(value)) << value;
        EXPECT_EQ(FastRound(value), std::nearbyint(value)) << value;
    }
}
