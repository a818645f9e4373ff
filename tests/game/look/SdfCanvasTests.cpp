/*
 * Paints small canvases with distance functions and compares single pixels with values worked out
 * by hand. A distance is negative inside a shape, and it is measured at pixel centres, so pixel 3
 * is asked about x = 3.5. Fill and Glow blend into the canvas within the current clip, and
 * ToTexture turns the result into bytes.
 */
#include "game/look/SdfCanvas.h"

#include <gtest/gtest.h>

namespace {
// Pixels are stored row by row. The caller must stay inside the canvas, as the index is not
// checked.
const Color& At(const SdfCanvas& canvas, int x, int y) {
    return canvas.Pixels()[static_cast<std::size_t>(y * canvas.Width() + x)];
}

// The distance to the vertical line x = 4, negative on its left.
float LeftOfFour(Vec2 point) { return point.x - 4; }
} // namespace

// Alpha falls linearly across the feather and is one half on the edge. With the edge at 4.5 and a
// feather of 4, x = 3.5 gives 0.5 + 1 / 4 = 0.75. Without a feather, a centre exactly on the edge
// stays empty.
TEST(SdfCanvas, FadesEdgesOverTheFeather) {
    const struct {
        float Edge, Feather;
        float Alphas[3]; // of the pixels centred at x = 3.5, 4.5 and 5.5
    } cases[] = {{4, 1, {1, 0, 0}}, {4.5f, 1, {1, 0.5f, 0}}, {4.5f, 4, {0.75f, 0.5f, 0.25f}}, {4.5f, 0, {1, 0, 0}}};
    for (const auto& [edge, feather, alphas] : cases) {
        SdfCanvas canvas(8, 1);
        canvas.Fill([&](Vec2 point) { return point.x - edge; }, Color::White, feather);
        for (int pixel = 0; pixel < 3; ++pixel)
            EXPECT_FLOAT_EQ(At(canvas, 3 + pixel, 0).A, alphas[pixel]) << edge << ", " << feather << ", " << pixel;
    }
}

TEST(SdfCanvas, ComputesColoursOnlyForVisiblePixels) {
    SdfCanvas canvas(8, 2);
    std::vector<Vec2> asked;
    canvas.SetClip({2, 0}, {8, 1});
    canvas.Fill(LeftOfFour, [&](Vec2 point) {
        asked.push_back(point);
        return Color::White;
    });
    // Pixels 0 and 1 are inside the shape but outside the clip, and those from 4 on are outside
    // the shape. The order is compared too, from left to right.
    EXPECT_EQ(asked, (std::vector<Vec2>{{2.5f, 0.5f}, {3.5f, 0.5f}}));
}

TEST(SdfCanvas, BlendsColoursOverEachOther) {
    SdfCanvas canvas(2, 1);
    canvas.SetClip({0, 0}, {1, 1});
    canvas.Fill(Shapes::Everywhere(), Color(0, 0, 1));
    canvas.ClearClip();
    canvas.Fill(Shapes::Everywhere(), Color(1, 0, 0, 0.5f));
    EXPECT_EQ(At(canvas, 0, 0), Color(0.5f, 0, 0.5f, 1));
    // Over an empty pixel the red keeps its full strength and only alpha is halved, so colours are
    // not multiplied by their alpha.
    EXPECT_EQ(At(canvas, 1, 0), Color(1, 0, 0, 0.5f));
    canvas.Fill(Shapes::Everywhere(), Color(0, 1, 0, 0.0001f)); // this green is too transparent to be visible
    EXPECT_EQ(At(canvas, 1, 0), Color(1, 0, 0, 0.5f));
}

TEST(SdfCanvas, GlowsOutward) {
    SdfCanvas canvas(20, 1);
    canvas.Glow([](Vec2 point) { return point.x - 5.5f; }, Color::White, 8);
    EXPECT_FLOAT_EQ(At(canvas, 3, 0).A, 1);
    // The centre 8.5 lies 3 of 8 pixels out, where a linear fade would still give 0.625.
    EXPECT_FLOAT_EQ(At(canvas, 8, 0).A, 0.5f);
    EXPECT_GT(At(canvas, 12, 0).A, 0);
    EXPECT_EQ(At(canvas, 13, 0).A, 0);
}

TEST(SdfCanvas, PaintsOnlyInsideItsClip) {
    // The corners may come in either order. The lower one is rounded down and the upper one up,
    // then both are cut to the canvas: 3.1 to 10.2 becomes 3 to 11, a width of 8.
    const struct {
        Vec2 Corner, Opposite;
        Rect Painted;
    } cases[] = {{{10.2f, 20}, {3.1f, 5.7f}, {3, 5, 8, 15}},
                 {{-50, 28}, {4, 500}, {0, 28, 4, 4}},
                 {{6, 6}, {6, 20}, {6, 6, 0, 14}},
                 {{50, 50}, {60, 60}, {}}};
    for (const auto& [corner, opposite, painted] : cases) {
        SdfCanvas canvas(32, 32);
        canvas.SetClip(corner, opposite);
        canvas.Fill(Shapes::Everywhere(), Color::White);
        for (int y = 0; y < 32; ++y)
            for (int x = 0; x < 32; ++x)
                ASSERT_EQ(At(canvas, x, y).A > 0, painted.Contains({x, y})) << corner.x << ": " << x << ", " << y;
    }
}

TEST(SdfCanvas, PaintsTheSameOnOneThreadAndOnMany) {
    const auto paint = [](SdfCanvas& canvas) {
        canvas.Fill(Shapes::Star<5>({300, 30}, 60, 25),
                    [](Vec2 point) { return Color(point.x / 600, point.y / 64, 1); });
        canvas.Glow(Shapes::Arc({100, 32}, 20, 10, 250, 4), Color(1, 0.5f, 0), 9);
    };
    SdfCanvas whole(600, 64), parts(600, 64);
    paint(whole); // more than 16,384 pixels, so several threads paint it
    // Each band has 600 * 16 = 9,600 pixels, which stays below that limit. The pixels must match
    // exactly, so no result may depend on how the rows are divided.
    for (float row = 0; row < 64; row += 16) {
        parts.SetClip({0, row}, {600, row + 16});
        paint(parts);
    }
    EXPECT_EQ(whole.Pixels(), parts.Pixels());
}

TEST(SdfCanvas, ExtendsColoursIntoTransparentPixels) {
    SdfCanvas canvas(7, 1);
    canvas.Fill([](Vec2 point) { return point.x - 2; }, Color(1, 0.5f, 0));
    const auto texture = canvas.ToTexture("Edge", {.Mips = true});
    // The colour spreads two pixels past the edge while alpha stays 0. Texture filtering and mips
    // mix neighbouring pixels, and black ones would darken the edge.
    const Color32 wanted[] = {{255, 128, 0}, {255, 128, 0}, {255, 128, 0, 0}, {255, 128, 0, 0}, {0, 0, 0, 0}};
    for (std::size_t pixel = 0; pixel < std::size(wanted); ++pixel)
        EXPECT_EQ(texture->Pixels()[pixel], wanted[pixel]) << pixel;
    EXPECT_TRUE(texture->Settings().Mips);

    // Sizes below one are raised to one.
    EXPECT_EQ(SdfCanvas(0, -5).Pixels().size(), 1u);
}
