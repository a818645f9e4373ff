#include "engine/render/Curve.h"

#include <gtest/gtest.h>

TEST(Curves, PassThroughTheirKeysAndStayConstantOutside) {
    const Curve ease = Curve::EaseInOut(0.5f, 1.6f);
    const Curve line = Curve::Linear(2, 4);
    const Curve late{{0.4f, 1}, {0.6f, 3}, {0.8f, 0}};
    const struct {
        const Curve& From;
        float Time, Expected;
    } cases[] = {
        // This curve is slow at the start.
        {ease, 0, 0.5f},     {ease, 1, 1.6f},    {ease, 0.5f, 1.05f}, {ease, 0.25f, 0.671875f},
        {line, 0.25f, 2.5f}, {line, 0.9f, 3.8f}, {line, -1, 2},       {line, 7, 4},
        {late, 0.1f, 1},     {late, 0.6f, 3},    {late, 0.9f, 0},     {Curve(0.3f), 0.5f, 0.3f},
    };
    for (const auto& [curve, time, expected] : cases) EXPECT_NEAR(curve.At(time), expected, 1e-5f) << "at " << time;
}

TEST(Gradients, KeepTheKeysOfColourAndOpacityApart) {
    const ColorGradient fade({{0, {2, 0, 0}}, {1, {0, 1, 0, 0}}}, {{0, 1}, {0.6f, 1}, {1, 0}});
    EXPECT_EQ(fade.At(0), Color(2, 0, 0, 1));
    EXPECT_EQ(fade.At(0.5f), Color(1, 0.5f, 0, 1)) << "a colour key's own alpha counts for nothing";
    EXPECT_NEAR(fade.At(0.8f).A, 0.5f, 1e-5f);
    EXPECT_EQ(ColorGradient().At(0.3f), Color::White);
}
