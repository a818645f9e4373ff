/*
 * Drives a real button with simulated touches and checks when it clicks, how far it sinks and how
 * it lays out its content. The fixture counts clicks from the button's handler and taps from the
 * shared UiFeedback event. Motion needs frames, so tests call Run or Frame before they measure
 * depth, while clicks are checked straight after a press or lift.
 */
#include "game/ui/UiButton.h"

#include "game/scene/sound/Haptics.h"
#include "game/ui/Ui.h"
#include "game/ui/art/UiIcons.h"
#include "game/ui/art/UiJellyBody.h"
#include "tests/game/support/UiStage.h"

#include <gtest/gtest.h>

namespace {
// The order of the members matters: the stage must exist before Add can use its page, and so
// button comes last.
struct ButtonTest : testing::Test {
    UiStage stage;
    int clicks = 0, taps = 0;
    UiButton& button = Add({0, 0});

    ButtonTest() {
        UiFeedback::Tapped.Add([this] { ++taps; });
    }
    UiButton& Add(Vec2 place) {
        UiButton& made = Ui::CreateButton("Button", UiStage::Page(), {"=Play"}, {.Position = place, .Size = {300, 66}});
        made.Clicked = [this] { ++clicks; };
        return made;
    }
    // Content moves down, towards negative y, so the sign is turned to make depth positive; 0 is
    // the place at rest.
    float Sunk() const { return -button.Content->Position().y; }
};

TEST_F(ButtonTest, SinksWhileTheFingerIsStillDownAndSpringsBack) {
    stage.Press(button.Object());
    stage.Run(0.1f);
    EXPECT_GT(Sunk(), 2);
    EXPECT_EQ(clicks, 0);
    stage.Lift();
    EXPECT_EQ(clicks, 1);
    EXPECT_EQ(taps, 1);
    stage.Run(1);
    EXPECT_NEAR(Sunk(), 0, 0.01f);
}

TEST_F(ButtonTest, TwoFingersAreOneTap) {
    stage.Press(button.Object(), 1);
    stage.Press(button.Object(), 2);
    // Clicks are not checked here but after both lifts, so the test leaves open which of the two
    // lifts counts.
    stage.Lift(1);
    stage.Run(0.3f);
    EXPECT_GT(Sunk(), 2) << "the other finger still holds it";
    stage.Lift(2);
    stage.Run(1);
    EXPECT_EQ(clicks, 1);
    EXPECT_NEAR(Sunk(), 0, 0.01f);
    // Shows that the double touch left no finger behind that would block the next tap.
    stage.Tap(button.Object());
    EXPECT_EQ(clicks, 2);
}

TEST_F(ButtonTest, AFingerThatSlidesOffDoesNothing) {
    stage.Press(button.Object());
    stage.Drag({100, 100}, 4);
    stage.Lift();
    stage.Run(0.5f);
    // Neither count can go below zero, so a sum of 0 means that both are 0.
    EXPECT_EQ(clicks + taps, 0);
    EXPECT_NEAR(Sunk(), 0, 0.1f);
}

TEST_F(ButtonTest, CanActOnThePress) {
    button.Trigger = UiButtonTrigger::Press;
    stage.Press(button.Object(), 1);
    EXPECT_EQ(clicks, 1);
    // A second finger joins while the first still holds, and must not click again. Once both are
    // up, a new press counts.
    stage.Press(button.Object(), 2);
    stage.Lift(1);
    stage.Lift(2);
    EXPECT_EQ(clicks, 1);
    stage.Press(button.Object());
    EXPECT_EQ(clicks, 2);
}

TEST_F(ButtonTest, IgnoresTouchesWhileDisabled) {
    stage.Press(button.Object());
    button.SetInteractable(false); // while the finger is on it
    stage.Lift();
    stage.Tap(button.Object());
    // A click from code must be ignored as well, not just touches.
    button.Click();
    EXPECT_EQ(clicks + taps, 0);
    EXPECT_EQ(button.Jelly->Style(), UiArt::Grey);
    button.SetInteractable(true);
    stage.Click(UiStage::MiddleOf(button.Object()), MouseButton::Right);
    EXPECT_EQ(clicks, 0);
    stage.Tap(button.Object());
    EXPECT_EQ(clicks, 1);
}

TEST_F(ButtonTest, IsNotPressedAfterItWasHiddenUnderTheFinger) {
    stage.Press(button.Object());
    stage.Run(0.2f);
    button.SetVisible(false);
    stage.Frame();
    button.SetVisible(true);
    stage.Frame();
    // Only one frame has passed since the button came back, so it has to return at once rather
    // than spring back slowly.
    EXPECT_NEAR(Sunk(), 0, 0.01f);
    stage.Lift();
    EXPECT_EQ(clicks, 0);
}

TEST_F(ButtonTest, CanDestroyItselfOnAClick) {
    UiButton& other = Add({0, 200});
    other.Clicked = [this, &other] {
        // Counts first, because destroying the button may also destroy this handler and what it
        // captured.
        ++clicks;
        other.Object().Destroy();
    };
    stage.Tap(other.Object());
    EXPECT_EQ(clicks, 1);
}

// The smallest buttons still need a touch area as large as a fingertip.
TEST_F(ButtonTest, CanBeHitWithAFingertip) {
    UiButton& small = Ui::CreateButton("Small", UiStage::Page(), {"=OK"}, {.Position = {0, 200}, .Size = {80, 30}});
    small.Clicked = [this] { ++clicks; };
    // One unit inside the edge of an area MinTouch high, measured from the middle; the button
    // itself reaches only 15 units up.
    stage.Tap(UiStage::MiddleOf(small.Object()) + Vec2(0, UiTheme::MinTouch / 2 - 1));
    EXPECT_EQ(clicks, 1);
}

TEST_F(ButtonTest, CentresIconAndLabelTogether) {
    UiButton& wide = Ui::CreateButton("Wide", UiStage::Page(), {"=Go", UiArt::Blue, UiIcon::Star},
                                      {.Position = {0, 200}, .Size = {400, 60}});
    const auto offCenter = [&] {
        // A new icon or label moves things only when a frame is laid out, so the rectangles are
        // read after it.
        stage.Frame();
        const Rect icon = wide.Icon->Rect().ScreenRect(), text = wide.Label->Rect().ScreenRect();
        EXPECT_LT(icon.XMax(), text.X);
        // The middle of the span from the icon's left edge to the text's right edge, less the
        // middle of the button. Positive means too far right.
        return (icon.X + text.XMax()) / 2 - UiStage::MiddleOf(wide.Object()).x;
    };
    EXPECT_NEAR(offCenter(), 0, 4); // the picture of the icon has margins
    wide.SetIconArt(UiIconArt::Get("Norble"));
    EXPECT_NEAR(offCenter(), 0, 4);
    wide.SetLabel("Somewhere far away from here");
    EXPECT_NEAR(offCenter(), 0, 4); // the picture of the icon has margins
    EXPECT_LE(wide.Label->InkBounds().Width, wide.Label->Rect().Size().x + 1);
}
} // namespace
