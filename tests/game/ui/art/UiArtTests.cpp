/*
 * Checks the colours derived for outlined styles and the generated masks for pills, round windows
 * and rings. The masks are probed at single pixels, chosen just inside or outside of the expected
 * shape.
 */
#include "game/ui/art/PillStyle.h"
#include "game/ui/art/UiArt.h"

#include "engine/render/Sprite.h"
#include "tests/game/GameFolder.h"

#include <gtest/gtest.h>

TEST(UiArt, OutlinesStylesInADarkerShadeOfTheirColor) {
    const struct {
        UiArt::PillStyle Style;
        Color Outline, Lip;
    } cases[] = {{UiArt::Dark, {0.025f, 0.03f, 0.1f}, {0.055f, 0.06f, 0.16f}}, // a translucent style
                 {UiArt::White, {0.24f, 0.25f, 0.48f}, {0.75f, 0.77f, 0.9f}},
                 {UiArt::Blue, {0.020f, 0.112f, 0.288f}, {0.092f, 0.277f, 0.634f}},
                 {UiArt::Darker(UiArt::Blue, 1), {0, 0, 0}, {0, 0, 0}}};
    for (const auto& [style, outline, lip] : cases) {
        const UiArt::OutlinedColors colors = UiArt::OutlineColors(style);
        const std::pair<Color, Color> both[] = {{colors.Outline, outline}, {colors.Lip, lip}};
        for (const auto& [actual, wanted] : both) {
            EXPECT_NEAR(actual.R, wanted.R, 0.002f) << style.Key();
            EXPECT_NEAR(actual.G, wanted.G, 0.002f) << style.Key();
            EXPECT_NEAR(actual.B, wanted.B, 0.002f) << style.Key();
        }
    }
}

TEST(UiArt, MasksHaveTheShapeOfTheirPictures) {
    const GameFolder game;
    const auto alphaAt = [](const Sprite& mask, int x, int y) {
        const Texture& picture = *mask.Image();
        return picture.Pixels()[static_cast<std::size_t>(y * picture.Width() + x)].A;
    };
    // The picture has 1.5 pixels per unit, so the limited radius of 20 becomes 30. Pixel (5, 5) is
    // about 35 from the corner's centre and therefore empty.
    const Sprite& pill = *UiArt::SolidPill({100, 40}, 99); // the radius is limited to half the height
    ASSERT_EQ(pill.Area().Size(), Vec2(150, 60));
    EXPECT_EQ(alphaAt(pill, 5, 5), 0);
    EXPECT_EQ(alphaAt(pill, 75, 5), 255);
    // Asking again returns the same sprite, not a copy.
    EXPECT_EQ(UiArt::SolidPill({100, 40}, 99), &pill);

    const Sprite& window = *UiArt::SolidRound({200, 100}, 24, 0);
    // The radii belong to opposite ends: 24 rounds this one, and 0 leaves the other square.
    EXPECT_EQ(alphaAt(window, 4, 295), 0);
    EXPECT_EQ(alphaAt(window, 4, 4), 255);

    const Sprite& ring = *UiArt::RoundRing({100, 60}, 20, 20, 4);
    // The line adds 4 units on each side, at 3 pixels per unit: (100 + 8) x 3 = 324.
    ASSERT_EQ(ring.Area().Size(), Vec2(324, 204));
    EXPECT_EQ(alphaAt(ring, 162, 12), 255); // the line is centred on the edge of the shape
    EXPECT_EQ(alphaAt(ring, 162, 102), 0);
}
