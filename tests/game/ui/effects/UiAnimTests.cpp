/*
 * Checks easing curves at their ends, halfway and outside 0 to 1, where they must hold their end
 * values, and checks that a spring overshoots before it stops exactly on its target.
 */
#include "game/ui/effects/UiAnim.h"

#include <gtest/gtest.h>

TEST(UiAnim, CurvesStartAndEndWhereTheyShould) {
    // Out cubic at 0.5 is 1 - 0.5 * 0.5 * 0.5 = 0.875, and in cubic is the remaining 0.125.
    constexpr struct {
        const char* Name;
        float (*At)(float);
        float Middle; // value halfway through
    } curves[] = {{"out cubic", UiAnim::EaseOutCubic, 0.875f},
                  {"in cubic", UiAnim::EaseInCubic, 0.125f},
                  {"out back", [](float t) { return UiAnim::EaseOutBack(t); }, 1.1125f},
                  {"out bounce", UiAnim::EaseOutBounce, 0.765625f}};
    for (const auto& [name, at, middle] : curves) {
        EXPECT_NEAR(at(0), 0, 1e-6f) << name;
        EXPECT_NEAR(at(-1), 0, 1e-6f) << name;
        EXPECT_NEAR(at(0.5f), middle, 1e-5f) << name;
        EXPECT_NEAR(at(1), 1, 1e-6f) << name;
        EXPECT_NEAR(at(2), 1, 1e-6f) << name;
    }
    EXPECT_NEAR(UiAnim::Bump(1), 0, 1e-6f);
    EXPECT_GT(UiAnim::Bump(0.8f), 0.7f);
    EXPECT_EQ(UiAnim::Bump(0), 0);
}

TEST(UiSpring, SwingsPastItsTargetAndComesToRestOnIt) {
    UiSpring spring;
    float highest = 0;
    // 240 frames of a sixtieth are four seconds, enough to settle.
    for (int frame = 0; frame < 240; ++frame) highest = std::max(highest, spring.Step(1, 260, 14, 1 / 60.0f));
    EXPECT_GT(highest, 1.1f);
    EXPECT_EQ(spring.Value, 1);
    EXPECT_EQ(spring.Velocity, 0);

    UiSpring hitch, thirtieth; // long frames count as a thirtieth of a second
    EXPECT_EQ(hitch.Step(1, 900, 30, 0.5f), thirtieth.Step(1, 900, 30, 1 / 30.0f));
}
