/*
 * Checks the two random generators, one an object with its own seed, the other a state shared by
 * the whole program. Fixed numbers pin their sequences, and many draws test the bounds of their
 * ranges. Tests that seed the shared generator reset it at the end, so that later tests do not
 * depend on them.
 */
#include "engine/base/Random.h"

#include <algorithm>
#include <gtest/gtest.h>
#include <limits>
#include <set>

TEST(SeededRandom, AlwaysGivesTheSameNumbersForASeed) {
    SeededRandom zero(0);
    EXPECT_EQ(zero.Next(), 1559595546);
    EXPECT_EQ(zero.Next(), 1755192844);
    EXPECT_EQ(zero.Next(), 1649316166);
    SeededRandom other(77);
    EXPECT_EQ(other.Next(), 2046535729);
    EXPECT_EQ(other.Next(), 881668554);

    // Every call uses exactly one random number, whatever its range: 1559595546 / 2147483647 is 0.72624...
    EXPECT_DOUBLE_EQ(SeededRandom(0).NextDouble(), 1559595546 / 2147483647.0);
    EXPECT_EQ(SeededRandom(0).Next(1000), 726);
    EXPECT_EQ(SeededRandom(0).Next(100, 1100), 826);
    // The share of the range is cut to 726 before the lower bound is added, which gives -274;
    // cutting the sum -273.76 would give -273.
    EXPECT_EQ(SeededRandom(0).Next(-1000, 0), -274);
}

TEST(SeededRandom, StaysInRangeForEverySeed) {
    constexpr int Lowest = std::numeric_limits<int>::min(), Highest = std::numeric_limits<int>::max();
    // The lowest int cannot be negated within an int, so it counts as the highest one. For other
    // seeds the sign makes no difference.
    EXPECT_EQ(SeededRandom(Lowest).Next(), SeededRandom(Highest).Next());
    EXPECT_EQ(SeededRandom(-5).Next(), SeededRandom(5).Next());
    for (const int seed : {Lowest, -161803399, 161803398, 161803399, 1999999999, Highest}) {
        SeededRandom random(seed);
        for (int draw = 0; draw < 2000; ++draw) {
            const int number = random.Next();
            // The highest int itself must not occur, or NextDouble, which divides by it, could
            // return 1.
            ASSERT_TRUE(number >= 0 && number < Highest) << seed;
        }
    }
}

TEST(Random, RepeatsWithItsSeedOnEveryDevice) {
    Random::Seed(42);
    const int first = Random::Range(0, 1000000), second = Random::Range(0, 1000000);
    const float value = Random::Value();
    EXPECT_EQ(first, 153771);
    EXPECT_EQ(second, 850489);
    EXPECT_FLOAT_EQ(value, 0.018084528f);
    Random::Seed(43);
    EXPECT_NE(Random::Range(0, 1000000), first);
    Random::ResetStatics();
}

TEST(Random, KeepsToItsRanges) {
    Random::Seed(7);
    std::set<int> whole;
    // The bounds start at the opposite ends, so that the first points already move them.
    Vec2 lowest(1), highest(-1);
    for (int draw = 0; draw < 20000; ++draw) {
        whole.insert(Random::Range(-2, 3));
        const float share = Random::Range(0.1f, 0.3f);
        // Ranges of floats may reach their upper bound, while those of whole numbers leave it out:
        // 3 is missing from the set below.
        ASSERT_TRUE(share >= 0.1f && share <= 0.3f);
        const Vec2 point = Random::InCircle();
        ASSERT_LE(glm::length(point), 1.0f);
        lowest = glm::min(lowest, point), highest = glm::max(highest, point);
        ASSERT_LE(glm::length(Random::InSphere()), 1.0f);
        ASSERT_NEAR(glm::length(Random::OnSphere()), 1.0f, 1e-5f);
    }
    EXPECT_EQ(whole, (std::set{-2, -1, 0, 1, 2}));
    EXPECT_TRUE(lowest.x < -0.9f && lowest.y < -0.9f && highest.x > 0.9f && highest.y > 0.9f);
    EXPECT_EQ(Random::Range(4, 4), 4); // an empty range returns its lower bound
    constexpr int Lowest = std::numeric_limits<int>::min(), Highest = std::numeric_limits<int>::max();
    // The width of this range, 4294967295, does not fit an int.
    EXPECT_LT(Random::Range(Lowest, Highest), Highest);
    Random::ResetStatics();
}
