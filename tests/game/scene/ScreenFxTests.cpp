/*
 * Runs the full-screen effects on a test stage and reads the result from the images of their
 * layers. Each test requests effects, lets frames pass and then checks the colour, alpha or size
 * of a layer, since changes are only looked at after a frame.
 */
#include "game/scene/ScreenFx.h"

#include "engine/app/Display.h"
#include "engine/ui/Image.h"
#include "engine/ui/RectTransform.h"
#include "game/ui/UiRoot.h"
#include "tests/game/support/UiStage.h"

#include <gtest/gtest.h>

namespace {
struct ScreenEffects : testing::Test {
    UiStage stage;

    ScreenEffects() { ScreenFx::Init(UiRoot::Host()); }
    // The colour of a layer; transparent when the layer is hidden.
    static Color Shown(const char* layer) {
        // The layer must exist, as neither the search nor the image is checked for null.
        const Image& image = *UiRoot::Host().Find("ScreenFxCanvas")->Find(layer)->Get<Image>();
        return image.IsActive() ? image.Tint() : Color::Clear;
    }
};

TEST_F(ScreenEffects, FlashInTheLatestColorAndFadeAway) {
    ScreenFx::Flash({1, 0, 0}, 1, 0.2f);
    // The second flash is weaker but newer. Its blue must win, while the alpha stays that of the
    // first.
    ScreenFx::Flash({0, 0, 1}, 0.3f, 0.2f);
    stage.Frame();
    EXPECT_EQ(Shown("Flash").B, 1);
    EXPECT_GT(Shown("Flash").A, 0.6f) << "the stronger one counts";
    // Longer than the 0.2 seconds of both flashes.
    stage.Run(0.25f);
    EXPECT_EQ(Shown("Flash").A, 0);
}

TEST_F(ScreenEffects, RotatingSpeedLinesAlwaysReachEveryCorner) {
    for (const Int2 pixels : {Int2(1600, 900), Int2(1280, 590)}) {
        Display::SetSize(pixels.x, pixels.y);
        const RectTransform& lines = *UiRoot::Host().Find("ScreenFxCanvas/SpeedLines")->Get<RectTransform>();
        for (int frame = 0; frame < 60; ++frame) { // in this time, the lines turn by 40 degrees
            ScreenFx::SpeedLines(1);
            stage.Frame();
            // A turning square covers the screen at every angle only if its side is at least the
            // screen's diagonal: about 1836 pixels for 1600 by 900 and 1409 for 1280 by 590.
            // FromScreen converts each corner into the turned space of the lines, so an upright
            // rectangle is enough for the check.
            for (const Vec2 corner : {Vec2(0, 0), Vec2(pixels.x, 0), Vec2(0, pixels.y), Vec2(pixels)})
                ASSERT_TRUE(lines.LocalRect().Contains(lines.FromScreen(corner))) << pixels.x << ", frame " << frame;
        }
        EXPECT_EQ(lines.Size().x, lines.Size().y) << "they are round";
    }
}

TEST_F(ScreenEffects, DangerPulsesInRedUntilItIsOver) {
    ScreenFx::SetDanger(1);
    // Lets the effect settle first, so that its beginning does not count as the lowest point of
    // the pulse.
    stage.Run(0.6f);
    float least = 1, most = 0;
    // These frames must span a whole pulse, or one of the two extremes would be missed.
    for (int frame = 0; frame < 60; ++frame) {
        stage.Frame();
        least = std::min(least, Shown("Edge").A);
        most = std::max(most, Shown("Edge").A);
    }
    EXPECT_NEAR(least, 0.3f, 0.02f);
    EXPECT_NEAR(most, 0.8f, 0.02f);
    ScreenFx::Pulse({0, 1, 0}, 1);
    stage.Frame();
    EXPECT_EQ(Shown("Edge").G, 1) << "a new hit outshines it";
    ScreenFx::SpeedLines(1);
    // Danger is still set here, so clearing has to end it too. Otherwise the edge would be red
    // again in the next frame.
    ScreenFx::ClearAll();
    stage.Frame();
    // Alpha is not negative, so a sum of 0 means that both layers are gone.
    EXPECT_EQ(Shown("Edge").A + Shown("SpeedLines").A, 0);
}
} // namespace
