/*
 * Tests how the pause popup leaves a match, asks first when a reward is at stake, and stays a
 * single popup. The fixture counts calls of the leave callback and taps buttons by name in the
 * topmost popup. Each step runs 0.6 seconds, so that popups can finish opening or closing.
 */
#include "game/hud/PausePopup.h"
#include "game/ui/UiPopup.h"
#include "tests/game/support/UiStage.h"

#include <gtest/gtest.h>

namespace {
struct Pause : testing::Test {
    UiStage stage;
    int left = 0;

    UiPopup& Open(bool stake) {
        UiPopup& popup = PausePopup::Open([this] { ++left; }, stake);
        stage.Run(0.6f);
        return popup;
    }
    void Tap(const char* name) {
        stage.Tap(*UiPopups::Top()->Object().FindDeep(name));
        stage.Run(0.6f);
    }
};

TEST_F(Pause, LeavesAtOnceWhenNothingIsAtStake) {
    Open(false);
    Tap("Home");
    EXPECT_EQ(left, 1);
    EXPECT_FALSE(UiPopups::AnyOpen());
}

TEST_F(Pause, AsksBeforeRewardsAreLost) {
    UiPopup& pause = Open(true);
    Tap("Home");
    EXPECT_NE(UiPopups::Top(), &pause);
    Tap("Button0"); // stays in the match
    EXPECT_EQ(left, 0);
    EXPECT_EQ(UiPopups::Top(), &pause) << "the match stays paused";
    Tap("Home");
    Tap("Button1");
    EXPECT_EQ(left, 1);
    EXPECT_FALSE(UiPopups::AnyOpen());
}

TEST_F(Pause, CannotBeOpenedTwice) {
    UiPopup& pause = Open(false);
    EXPECT_EQ(&PausePopup::Open({}, true), &pause);
    Tap("Settings");
    EXPECT_TRUE(PausePopup::IsOpen()) << "below the settings";
    UiPopups::CloseTop();
    stage.Run(0.6f);
    Tap("Resume");
    EXPECT_FALSE(PausePopup::IsOpen());
    EXPECT_EQ(left, 0);
    // After the popup has closed, opening must give one that is really open, not the one that was
    // closing.
    EXPECT_FALSE(Open(false).IsClosing());
}
} // namespace
