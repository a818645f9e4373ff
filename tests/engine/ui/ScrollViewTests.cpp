/*
 * Drags, flicks and turns the wheel over a scroll view and checks how far its content has moved.
 * The fixture nests the content in a viewport and that in a frame, which receives the touches, and
 * then hands both parts to the ScrollView. Scrolled reads the position of the content, which grows
 * as the list moves towards its bottom. Frames have to run for gliding and springing back to
 * happen.
 */
#include "engine/base/Clock.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/ScrollView.h"
#include "tests/support/TouchScreen.h"

#include <gtest/gtest.h>

namespace {
// A list of 400 x 300 pixels in the lower left corner. Its content is 1000 high and shows its top first.
struct ScrollViewTest : testing::Test {
    TouchScreen screen;
    Canvas& canvas = Canvas::Create("Canvas", nullptr, 0);
    RectTransform& frame = RectTransform::Create("List", canvas.Rect());
    RectTransform& viewport = RectTransform::Create("Viewport", frame);
    RectTransform& content = RectTransform::Create("Content", viewport);
    ScrollView& list = frame.Object().Add<ScrollView>();

    ScrollViewTest() {
        // With anchor and pivot in the lower left corner, points in the list are the same as
        // pixels on the screen.
        frame.SetAnchor({0, 0});
        frame.SetPivot({0, 0});
        frame.SetSizeDelta({400, 300});
        frame.Object().Add<HitArea>();
        viewport.SetAnchors({0, 0}, {1, 1});
        // Hanging the content from the top edge makes its position 0 at the top. The bottom is
        // reached at 1000 - 300 = 700.
        content.SetAnchor({0.5f, 1});
        content.SetPivot({0.5f, 1});
        content.SetSizeDelta({400, 1000});
        list.SetParts(content, viewport);
        list.Horizontal = false;
        Clock::SetScale(0); // lists scroll even while game time stands still
    }
    float Scrolled() const { return content.Position().y; } // pixels: 0 at the top, 700 at the bottom
    void Flick(float way, int frames, int holdFrames = 0) {
        // Starts near the edge opposite to the movement, which leaves room within the height of
        // 300: a way of 200 goes from 20 to 220.
        const float from = way > 0 ? 20.0f : 280.0f;
        screen.Press({200, from});
        screen.Drag({200, from + way}, frames);
        if (holdFrames > 0) screen.Frame(holdFrames);
        screen.Lift();
    }
};
} // namespace

TEST_F(ScrollViewTest, FollowsTheFingerGlidesOnAndStopsAtATouch) {
    screen.Press({200, 50});
    screen.Drag({200, 100});
    // Measured only after the drag has begun, because the threshold may swallow part of the first
    // movement. From then on the content follows the finger exactly.
    const float begun = Scrolled();
    screen.Drag({200, 250}, 5);
    EXPECT_FLOAT_EQ(Scrolled(), begun + 150);
    screen.Lift();
    const float letGo = Scrolled();
    screen.Frame(5);
    EXPECT_GT(Scrolled(), letGo + 50);
    screen.Press({200, 100});
    const float stopped = Scrolled();
    screen.Frame(10);
    EXPECT_EQ(Scrolled(), stopped);
}

TEST_F(ScrollViewTest, DoesNotGlideWhenTheFingerRestedBeforeLifting) {
    // Holding still for 15 frames has to use up the speed of the flick, so that almost no glide is
    // left.
    Flick(200, 10, 15);
    const float letGo = Scrolled();
    screen.Frame(60);
    EXPECT_NEAR(Scrolled(), letGo, 3);
}

TEST_F(ScrollViewTest, GlidesTheSameAtEveryFrameRate) {
    // Glides freely, runs into the end, or is flicked back from beyond the end.
    const struct {
        float From, Speed;
    } cases[] = {{100, 400}, {500, 1500}, {-80, 2500}};
    for (const auto& [from, speed] : cases) {
        for (const float moment : {0.1f, 0.3f, 2.0f}) {
            float places[2];
            for (const int fast : {0, 1}) {
                // Both runs must start from the same place and speed, as the run before has
                // changed them.
                content.SetPosition({0, from});
                list.SetVelocity({0, speed});
                const float rate = fast ? 240.0f : 20.0f;
                // Both rates cover the same time: 0.3 seconds are 6 frames at 20 per second and 72
                // at 240. Rounding keeps a product just below a whole number from losing a frame.
                screen.Frame(static_cast<int>(std::lround(moment * rate)), 1 / rate);
                places[fast] = Scrolled();
            }
            EXPECT_NEAR(places[0], places[1], 1.0f) << "from " << from << " after " << moment;
        }
    }
}

TEST_F(ScrollViewTest, GivesWayAtTheEndsAndSpringsBack) {
    screen.Press({200, 250});
    screen.Drag({200, 50}, 5); // pulls the list beyond its top
    // The finger moves 200 pixels, but beyond the end the list gives way by only a part of that.
    EXPECT_LT(Scrolled(), -40);
    EXPECT_GT(Scrolled(), -120);
    EXPECT_GT(list.VerticalPosition(), 1);
    screen.Lift();
    screen.Frame(60);
    EXPECT_NEAR(Scrolled(), 0, 0.01f);

    list.Elastic = false;
    screen.Press({200, 250});
    screen.Drag({200, 50}, 5);
    // Without elasticity the same pull does not move the list beyond its top at all.
    EXPECT_NEAR(Scrolled(), 0, 0.01f);
}

TEST_F(ScrollViewTest, ScrollsToAGivenShareOfItsLength) {
    EXPECT_FLOAT_EQ(list.VerticalPosition(), 1);
    list.SetVerticalPosition(0.25f);
    // The share counts from the bottom, so 0.25 means (1 - 0.25) * 700 = 525 pixels from the top.
    EXPECT_FLOAT_EQ(Scrolled(), 525);
    EXPECT_FLOAT_EQ(list.VerticalPosition(), 0.25f);
    screen.Frame(10);
    EXPECT_FLOAT_EQ(Scrolled(), 525);
    list.SetVerticalPosition(3); // a position beyond the top: the list springs back
    screen.Frame(60);
    EXPECT_NEAR(Scrolled(), 0, 0.01f);
}

TEST_F(ScrollViewTest, AShortContentReturnsToTheTop) {
    // The content is now shorter than the viewport of 300, so there is no length to take a share
    // of. The position then reads as 1, the top.
    content.SetSizeDelta({400, 100});
    Flick(200, 3);
    screen.Frame(60);
    EXPECT_NEAR(Scrolled(), 0, 0.01f);
    EXPECT_FLOAT_EQ(list.VerticalPosition(), 1);
    list.SetVerticalPosition(0); // short content cannot scroll
    EXPECT_NEAR(Scrolled(), 0, 0.01f);
}

TEST_F(ScrollViewTest, AnotherFingerTakesOverWithoutAJump) {
    screen.Press({200, 50}, 1);
    screen.Drag({200, 100}, 2, 1);
    screen.Press({100, 50}, 2);
    const float begun = Scrolled();
    screen.Drag({100, 150}, 2, 2); // the second finger has no effect yet
    EXPECT_FLOAT_EQ(Scrolled(), begun);
    screen.Lift(1);
    const float letGo = Scrolled();
    screen.Drag({100, 170}, 2, 2);
    // The second finger is at 150 when it takes over, and only its way from there counts: 170 -
    // 150 = 20. Its earlier 100 pixels must not be made up for.
    EXPECT_NEAR(Scrolled(), letGo + 20, 0.01f);
}

TEST_F(ScrollViewTest, TheWheelScrollsByNotches) {
    list.WheelSensitivity = 40;
    Input::FeedMouse(Vec2(200, 100));
    Input::FeedWheel({0, -3});
    screen.Frame(60);
    // Three notches of 40 pixels each. Turning down is negative and moves towards the bottom.
    EXPECT_NEAR(Scrolled(), 120, 0.1f);
    // Would move 50 * 40 = 2000 pixels up, with only about 120 left to the top.
    Input::FeedWheel({0, 50});
    screen.Frame(3);
    EXPECT_GE(Scrolled(), 0); // a fast wheel stops at the end
    screen.Frame(60);
    EXPECT_NEAR(Scrolled(), 0, 0.1f);
}
