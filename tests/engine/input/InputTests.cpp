/*
 * Feeds touches, keys and text as a device would and checks what the game sees until EndFrame.
 * What happened within a frame stays visible until then, even if it was undone in the same frame;
 * afterwards only what is still held remains.
 */
#include "engine/base/Statics.h"
#include "engine/input/Input.h"

#include <gtest/gtest.h>

namespace {
struct InputTest : testing::Test {
    ~InputTest() override { Statics::ResetAll(); }
};
} // namespace

TEST_F(InputTest, ATapWithinOneFrameIsSeenForThatFrame) {
    Input::FeedTouch(3, {10, 20}, true);
    Input::FeedTouch(3, {60, 20}, false);
    ASSERT_EQ(Input::Touches().size(), 1u);
    const Touch touch = Input::Touches().front();
    // The touch is over but stays in the list, so that a game looking once per frame does not miss
    // it.
    EXPECT_TRUE(touch.Pressed && touch.Released && !touch.Held);
    EXPECT_EQ(touch.Start, Vec2(10, 20));
    EXPECT_EQ(touch.Position, Vec2(60, 20));
    Input::EndFrame();
    EXPECT_TRUE(Input::Touches().empty());
}

TEST_F(InputTest, AFingerThatLiftsAndComesBackWithinAFrameIsTwoTouches) {
    Input::FeedTouch(0, {10, 10}, true);
    Input::EndFrame();
    Input::FeedTouch(0, {10, 10}, false);
    Input::FeedTouch(0, {90, 10}, true);
    // Both have the finger number 0, so the number alone does not tell touches apart.
    ASSERT_EQ(Input::Touches().size(), 2u);
    EXPECT_TRUE(Input::Touches()[0].Released);
    EXPECT_TRUE(Input::Touches()[1].Pressed && Input::Touches()[1].Held);
    Input::EndFrame();
    ASSERT_EQ(Input::Touches().size(), 1u);
    EXPECT_FALSE(Input::Touches()[0].Pressed);
    EXPECT_EQ(Input::Touches()[0].Position, Vec2(90, 10));
}

TEST_F(InputTest, StrokesKeepTheOrderOfKeysAndLetters) {
    Input::FeedKey(Key::LeftShift, true);
    Input::FeedText("A");
    Input::FeedKey(Key::Left, true);
    Input::FeedKey(Key::LeftShift, false);
    Input::FeedText("b");
    Input::FeedKey(Key::Left, true, true);
    const auto& strokes = Input::Strokes();
    // Presses and repeats make strokes, releases and letters do not. Each stroke keeps the number
    // of letters typed before it and the state of Shift at that moment, so a text field can replay
    // keys and letters in order.
    ASSERT_EQ(strokes.size(), 3u);
    EXPECT_TRUE(strokes[1].What == Key::Left && strokes[1].TypedBefore == 1 && strokes[1].Shift);
    EXPECT_TRUE(strokes[2].What == Key::Left && strokes[2].TypedBefore == 2 && !strokes[2].Shift);
    EXPECT_TRUE(Input::WasPressed(Key::LeftShift)); // although it was released again in this frame
    Input::EndFrame();
    EXPECT_FALSE(Input::Repeats(Key::Left));
    EXPECT_TRUE(Input::IsHeld(Key::Left));
}
