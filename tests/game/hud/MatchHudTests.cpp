/*
 * Tests the match HUD by calling it as a match would and then looking at its parts in the scene by
 * name. Simple tests only need a HudStage. Playing adds a body, a controller and a component that
 * updates the HUD in every frame, for touch, ability and memory tests. Results adds a reward and
 * opens the card at the end of a match. Many parts are animated or delayed, so the tests run
 * frames between a call and its check.
 */
#include "engine/app/Display.h"
#include "engine/base/Clock.h"
#include "engine/base/HeapCounter.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Image.h"
#include "game/core/NorbleAbility.h"
#include "game/core/NorbleBody.h"
#include "game/core/PlayerController.h"
#include "game/player/progress/MatchRewards.h"
#include "game/ui/UiButton.h"
#include "game/ui/UiPopup.h"
#include "game/ui/UiToasts.h"
#include "game/ui/text/Loc.h"
#include "tests/game/hud/HudStage.h"

#include <algorithm>
#include <gtest/gtest.h>
#include <limits>

namespace {
constexpr float Infinite = std::numeric_limits<float>::infinity();

TEST(MatchHud, RoundsSecondsUpAndPulsesOncePerSecondOfDanger) {
    HudStage stage;
    // The order matters, because a pulse depends on the second shown before. 4.9 shows 5 and
    // pulses, 4.2 still shows 5 and does not, and 3.8 shows 4 and pulses again. Zero does not
    // pulse even in danger, and negative or infinite time shows as 0:00.
    const struct {
        float Seconds;
        bool Danger;
        const char* Text;
        bool Punches;
    } steps[] = {{89.2f, false, "1:30", false}, {600, false, "10:00", false},    {4.9f, true, "0:05", true},
                 {4.2f, true, "0:05", false},   {3.8f, true, "0:04", true},      {0, true, "0:00", false},
                 {-3, false, "0:00", false},    {Infinite, false, "0:00", false}};
    for (const auto& step : steps) {
        SCOPED_TRACE(step.Seconds);
        // No frame runs between the steps, so the scale of an earlier pulse would still be there
        // and count for the next step.
        stage.PlaceOf("Timer").SetScale(1);
        stage.Hud.SetTimer(step.Seconds, step.Danger);
        EXPECT_EQ(stage.TextOf("TimerText"), step.Text);
        EXPECT_EQ(stage.PlaceOf("Timer").Scale().x > 1.1f, step.Punches);
    }
}

TEST(MatchHud, ClockAndCounterMoveUpWhenTheTitleGoes) {
    HudStage stage;
    stage.Hud.SetTitleKey("mode.sumo");
    stage.Run(0.5f);
    EXPECT_EQ(stage.TextOf("Banner"), "Sumo");
    const float clock = stage.PlaceOf("Timer").Position().y, counter = stage.PlaceOf("Remaining").Position().y;
    // The title waits 0.6 seconds before it goes. It is still there after 0.5 seconds and gone
    // after 1.2, when the clock has moved up by 72.
    stage.Hud.HideTitle(0.6f);
    stage.Run(0.5f);
    EXPECT_TRUE(stage.Shows("Banner"));
    stage.Run(0.7f);
    EXPECT_FALSE(stage.Shows("Banner"));
    EXPECT_FLOAT_EQ(stage.PlaceOf("Timer").Position().y, clock + 72);
    stage.Hud.SetTimerVisible(false);
    stage.Run(0.1f);
    EXPECT_FLOAT_EQ(stage.PlaceOf("Remaining").Position().y, clock + 72) << "it moves up to where the clock was";
    // With clock and title back, the counter must return to the place it had at the start.
    stage.Hud.SetTimerVisible(true);
    stage.Hud.SetTitleKey("mode.sumo");
    stage.Run(0.6f);
    EXPECT_FLOAT_EQ(stage.PlaceOf("Remaining").Position().y, counter);
}

TEST(MatchHud, TheFeedKeepsTheLastFourLines) {
    HudStage stage;
    // There are four objects for five lines, so the last line has to take over the object of the
    // oldest.
    for (const char* line : {"one", "two", "three", "four", "five"}) {
        stage.Hud.AddFeed(line);
        stage.Run(0.2f);
    }
    // Which object holds which line is not fixed, so the lines are ordered by their height on the
    // screen. The newest is on top.
    std::map<float, std::string, std::greater<>> lines; // sorted from top to bottom
    for (const char* name : {"Feed0", "Feed1", "Feed2", "Feed3"})
        lines[stage.PlaceOf(name).Position().y] = stage.TextOf(name);
    std::string all;
    for (const auto& [place, text] : lines) all += text + " ";
    EXPECT_EQ(all, "five four three two ");
    // "three" is 3.4 seconds old at this point and must still be visible, so the life of a line
    // ends between these two ages.
    stage.Run(2.8f); // "two" is now 3.6 seconds old, so it is gone
    // Each true counts as 1, so the sum is the number of visible lines.
    EXPECT_EQ(stage.Shows("Feed0") + stage.Shows("Feed1") + stage.Shows("Feed2") + stage.Shows("Feed3"), 3);
    stage.Hud.ClearFeed();
    EXPECT_FALSE(stage.Shows("Feed0") || stage.Shows("Feed1") || stage.Shows("Feed2") || stage.Shows("Feed3"));
}

TEST(MatchHud, NewFeedLinesWaitUntilOlderOnesHaveMoved) {
    HudStage stage;
    stage.Hud.AddFeed("one");
    stage.Run(0.3f);
    // Two lines arrive in the same frame, so both need room at once while "one" still has its old
    // place.
    stage.Hud.AddFeed("two");
    stage.Hud.AddFeed("three");
    for (int frame = 0; frame < 60; ++frame) {
        std::vector<float> seen;
        for (const char* name : {"Feed0", "Feed1", "Feed2", "Feed3"})
            if (stage.Shows(name) && stage.Find(name).Get<CanvasGroup>()->Alpha() > 0)
                seen.push_back(stage.PlaceOf(name).Position().y);
        std::ranges::sort(seen);
        for (std::size_t line = 1; line < seen.size(); ++line)
            EXPECT_GE(seen[line] - seen[line - 1], stage.PlaceOf("Feed0").Size().y) << "frame " << frame;
        // By the last frame the waiting must be over, otherwise the check of the gaps would also
        // pass with lines that never appear.
        if (frame == 59) EXPECT_EQ(seen.size(), 3u);
        stage.Frame();
    }
}

TEST(MatchHud, CountsDownBelowAToast) {
    // The second screen is wider for its height, about 2.17 to 1 instead of 1.78 to 1, which
    // leaves less room between toast and digit.
    for (const Int2 size : {Int2(1600, 900), Int2(1280, 590)}) {
        HudStage stage(size);
        stage.Hud.SetTitleKey("mode.sumo");
        stage.Hud.ShowMessage("3", 2, Color::White);
        UiToasts::Show("A star for you!");
        stage.Run(1);
        const Rect toast = UiRoot::ToastLayer().Object().FindDeep("Toast")->Get<RectTransform>()->ScreenRect();
        const Rect digit = stage.PlaceOf("Message").ScreenRect(); // the rectangle has much empty space around the digit
        EXPECT_GT(toast.Y, digit.Y + 0.72f * digit.Height) << size.x;
    }
}

TEST(MatchHud, PausesItsMessagesWithTheMatch) {
    HudStage stage;
    stage.Hud.ShowMessage("Now!", 0.5f, Color::White);
    stage.Hud.AddFeed("Splash!");
    stage.Hud.ShowEliminated();
    stage.Run(0.2f);
    // The message has used 0.2 of its 0.5 seconds. The ten seconds of pause must not count, so 0.2
    // seconds after the pause it is at 0.4 and still visible.
    Clock::SetScale(0);
    UiPopup& popup = UiPopup::Open("Pause", "pause.title");
    stage.Run(10);
    EXPECT_FALSE(stage.Shows("Message")) << "it has faded out with the rest";
    popup.Close();
    Clock::SetScale(1);
    stage.Run(0.2f);
    EXPECT_TRUE(stage.Shows("Message"));
    EXPECT_TRUE(stage.Shows("EliminatedBanner"));
    EXPECT_EQ(stage.Shows("Feed0") + stage.Shows("Feed1") + stage.Shows("Feed2") + stage.Shows("Feed3"), 1);
    stage.Run(5);
    EXPECT_FALSE(stage.Shows("Message") || stage.Shows("EliminatedBanner"));
    EXPECT_TRUE(stage.Shows("Spectate")) << "this stays";
}

TEST(MatchHud, HidesAMessageWhileTheBannerOfAnEliminatedPlayerIsInItsPlace) {
    HudStage stage;
    // Nine seconds are longer than the banner stays, so the message still has time left when its
    // place is free again.
    stage.Hud.ShowMessage("Now!", 9, Color::White);
    stage.Hud.ShowEliminated();
    const Label* message = stage.Find("Message").Get<Label>();
    stage.Run(1);
    EXPECT_EQ(message->Tint().A, 0);
    stage.Run(2);
    EXPECT_FALSE(stage.Shows("EliminatedBanner"));
    EXPECT_EQ(message->Tint().A, 1);
}

TEST(MatchHud, WhenHiddenNothingIsVisibleOrTouchable) {
    HudStage stage;
    int paused = 0;
    stage.Hud.Clicked.Pause = [&] { ++paused; };
    // Taken while the HUD is visible, so both taps hit the same point and only Hidden makes the
    // difference.
    const Vec2 button = UiStage::MiddleOf(stage.Find("PauseButton"));
    stage.Hud.Hidden = true;
    stage.Frame();
    EXPECT_FALSE(stage.Shows("Timer"));
    stage.UiStage::Tap(button);
    EXPECT_EQ(paused, 0);
    stage.Hud.Hidden = false;
    stage.Run(0.3f);
    stage.UiStage::Tap(button);
    EXPECT_EQ(paused, 1);
}

// A round and a player update the HUD in every frame, as in a match.
struct Playing : testing::Test {
    // Lets a test put its own code into the frame loop of the scene, where the components of the
    // HUD are updated too.
    struct Loop : Component {
        std::function<void()> Frame;
        void Update() override { Frame(); }
    };
    HudStage stage;
    // The controller keeps using this HUD, so the stage has to be declared, and therefore
    // constructed, before it.
    PlayerController controller{stage.Hud};
    NorbleBody& body = SceneObject::Create("Norble").Add<NorbleBody>();
    int dashes = 0;

    Playing() {
        body.ApplyClass(&NorbleClasses::OrDefault("jelly"), 1);
        body.ResetAt({0, 0});
        controller.Body = body;
        stage.Hud.SetAbility(body.Class);
        stage.Hud.Clicked.Dash = [this] { ++dashes; };
        SceneObject::Create("Loop").Add<Loop>().Frame = [this] {
            // The input is polled before the controller ticks, so that a touch can take effect in
            // the same frame.
            InputBridge::Poll();
            controller.Tick(TouchScreen::FrameTime);
            stage.Hud.SetTimer(42, false);
            stage.Hud.SetRemaining(6, 8);
        };
        stage.Run(0.5f);
    }
};

TEST_F(Playing, ASteadyFrameTakesNoMemory) {
    // Five seconds let the opening animations end. The warm-up frames below then let buffers grow
    // to their final size before the count starts.
    stage.Run(5);
    Canvas::RebuildAll();
    const auto frame = [this] {
        stage.Frame();
        // Rebuilding the canvases is part of the measured frame, so their meshes must not allocate
        // either.
        Canvas::RebuildAll();
    };
    for (int warm = 0; warm < 30; ++warm) frame();
    const std::int64_t before = HeapCounter::Total();
    for (int frames = 0; frames < 60; ++frames) frame();
    EXPECT_EQ(HeapCounter::Total() - before, 0);
}

TEST_F(Playing, ButtonsActOnTouchDownAndDoNotSteerButBannersDo) {
    // The finger stays down here, so the dash has to come from the touch itself. Lifting it later
    // must not add a second one.
    stage.Press(stage.Find("DashButton"));
    EXPECT_EQ(dashes, 1);
    stage.Drag(UiStage::MiddleOf(stage.Find("DashButton")) + Vec2(0, 300), 5);
    EXPECT_EQ(body.MoveInput, Vec2(0.0f));
    stage.Lift();
    EXPECT_EQ(dashes, 1);
    // The timer does not take the touch, so a drag that begins on it moves the stick.
    stage.Press(stage.Find("Timer"));
    stage.Drag(UiStage::MiddleOf(stage.Find("Timer")) + Vec2(60, 0), 20);
    EXPECT_GT(body.MoveInput.x, 0.5f);
}

TEST_F(Playing, TheStickIsUnderTheThumbDespiteANotch) {
    // The safe area leaves out 90 pixels on the left and on the right. A stick placed without
    // regard to this shift would miss the thumb.
    Display::SetSize(1600, 900, {90, 40, 1420, 860});
    stage.Run(0.2f);
    const Vec2 thumb{260, 240};
    stage.TouchScreen::Press(thumb);
    stage.Drag(thumb + Vec2(400, 0), 10);
    const Vec2 base = UiStage::MiddleOf(stage.Find("JoystickBase")),
               knob = UiStage::MiddleOf(stage.Find("JoystickKnob"));
    EXPECT_LT(glm::length(base - thumb), 1);
    // The thumb moves 400 pixels, but the knob stops at the joystick radius, which is a fraction
    // of the screen height of 900.
    EXPECT_LT(glm::length(knob - thumb - Vec2(controller.JoystickRadius * 900, 0)), 1) << "it stays within reach";
}

TEST_F(Playing, TheAbilityCountsDownAndComesBack) {
    // A ready ability shows no number, so the text must be empty before the first use.
    body.Ability->Recharge();
    stage.Run(0.1f);
    EXPECT_EQ(stage.TextOf("Seconds"), "");
    body.TryAbility({1, 0});
    stage.Run(0.1f);
    // The rest is rounded up, so 7.2 seconds would show as 8. The culture of the language formats
    // the number.
    EXPECT_EQ(stage.TextOf("Seconds"), Loc::Culture().Show(static_cast<int>(std::ceil(body.Ability->CooldownLeft()))));
    EXPECT_GT(stage.Find("AbilityButton").FindDeep("Cooldown")->Get<Image>()->FillAmount(), 0.9f);
    stage.Hud.SetControlsVisible(false);
    EXPECT_FALSE(stage.Shows("AbilityButton") || stage.Shows("DashButton") || stage.Shows("Hint"));
    stage.Hud.SetControlsVisible(true);
    EXPECT_TRUE(stage.Shows("AbilityButton"));
    // Without an ability its button stays hidden, although the controls as a whole are visible.
    stage.Hud.SetAbility(nullptr);
    EXPECT_FALSE(stage.Shows("AbilityButton"));
}

// Spectating and the results must not bring the buttons back. HideResults does, which makes it the
// step that starts the next round for the controls.
TEST_F(Playing, AnEliminatedPlayerHasNoButtonsUntilTheNextRound) {
    const auto offersAny = [this] {
        return stage.Shows("DashButton") || stage.Shows("AbilityButton") || stage.Shows("Hint");
    };
    stage.Hud.ShowEliminated();
    EXPECT_FALSE(offersAny());
    stage.Hud.ShowSpectate(false); // the others have finished, too
    EXPECT_FALSE(offersAny());
    stage.Hud.ShowResults([] { return "Over"; }, [] { return ""; }, false);
    EXPECT_FALSE(offersAny());
    stage.Hud.HideResults();
    EXPECT_TRUE(stage.Shows("DashButton") && stage.Shows("AbilityButton") && stage.Shows("Hint"));
    stage.Hud.EndPlay();
    EXPECT_FALSE(offersAny()) << "the winner celebrates";
    // The buttons are back after this call, so the check that follows shows that the card hides
    // them by itself.
    stage.Hud.HideResults();
    stage.Hud.ShowResults([] { return "Won"; }, [] { return ""; }, true);
    EXPECT_FALSE(offersAny()) << "not behind the card either";
}

struct Results : testing::Test {
    HudStage stage;
    MatchReward reward;

    Results() {
        reward.Xp = 1200;
        reward.Damla = 1450;
        reward.SeasonPoints = 3;
    }
    void Show(bool won) {
        // The texts are passed as functions, so the open card can fetch them again when the
        // language changes.
        stage.Hud.ShowResults([] { return Loc::Get("round.you_won"); }, [] { return Loc::Get("hud.play_again"); }, won);
        stage.Hud.ShowRewards(&reward);
        stage.Run(1.5f);
    }
};

TEST_F(Results, ShowRewardsAndFollowTheLanguage) {
    Show(true);
    EXPECT_EQ(stage.Find("Card").FindDeep("Title")->Get<Label>()->Text(), "YOU WIN!");
    EXPECT_EQ(stage.TextOf("Xp"), "+1,200 XP");
    EXPECT_EQ(stage.TextOf("Damla"), "+1,450");
    EXPECT_EQ(stage.TextOf("Season"), "+3");
    EXPECT_TRUE(stage.Shows("Star0") && stage.Shows("Confetti"));
    EXPECT_FALSE(stage.Shows("Bonus") || stage.Shows("DoubleButton"));
    // The card stays open. Its title and the separator in the numbers must both change, from 1,450
    // to 1.450.
    Loc::SetLanguage("tr", false);
    EXPECT_EQ(stage.Find("Card").FindDeep("Title")->Get<Label>()->Text(), "KAZANDIN!");
    EXPECT_EQ(stage.TextOf("Damla"), "+1.450");
}

TEST_F(Results, MoveToastsUpOnlyWhileVisible) {
    Show(false);
    EXPECT_FALSE(stage.Shows("Star0") || stage.Shows("Confetti"));
    EXPECT_EQ(UiToasts::TopOffset, 60);
    // The card lowers the offset to 60 while it is open, and closing it sets 300.
    stage.Hud.HideResults();
    EXPECT_EQ(UiToasts::TopOffset, 300);
    UiToasts::TopOffset = 130; // this value comes from the menu and must stay
    // No card is open any more, so this second call must leave the offset alone.
    stage.Hud.HideResults();
    EXPECT_EQ(UiToasts::TopOffset, 130);
}

TEST_F(Results, OfferToDoubleTheRewardOnce) {
    int watched = 0;
    stage.Hud.Clicked.Double = [&] {
        ++watched;
        // Blocks the button after the first tap, as the second tap below must not count.
        // AllowDouble(true) makes it work again.
        stage.Hud.AllowDouble(false);
    };
    Show(false);
    stage.Hud.OfferDouble(true);
    stage.Run(1);
    stage.Tap(stage.Find("DoubleButton"));
    stage.Tap(stage.Find("DoubleButton"));
    EXPECT_EQ(watched, 1);
    stage.Hud.AllowDouble(true);
    stage.Tap(stage.Find("DoubleButton"));
    EXPECT_EQ(watched, 2);
    // The HUD does not double anything itself. It shows the reward it is given, here 2 * 1450 =
    // 2900.
    reward.Damla *= 2;
    stage.Hud.CelebrateDouble(reward);
    stage.Run(0.5f);
    EXPECT_EQ(stage.TextOf("Damla"), "+2,900");
    EXPECT_TRUE(stage.Shows("Doubled") && stage.Shows("Confetti")) << "it rains for losers too";
    EXPECT_FALSE(stage.Shows("DoubleButton"));
    stage.Run(12);
    EXPECT_FALSE(stage.Shows("Confetti"));
}

TEST_F(Results, LeadBackToTheRoomAfterARoomMatch) {
    stage.Hud.SetRoomResults(true);
    Show(true);
    stage.Hud.OfferDouble(true);
    EXPECT_FALSE(stage.Shows("RestartButton"));
    EXPECT_EQ(stage.TextOf("HomeButton"), "Back to the room");
    // Without the restart button beside it, the home button stands at x = 0.
    EXPECT_EQ(stage.PlaceOf("HomeButton").Position().x, 0);
    stage.Hud.ShowEliminated();
    EXPECT_FALSE(stage.Shows("SpectateRestart"));
    // The change must reach cards that are already open, both the results and the spectator's.
    stage.Hud.SetRoomResults(false);
    EXPECT_TRUE(stage.Shows("RestartButton") && stage.Shows("SpectateRestart"));
}

TEST(MatchHud, ShowsTheQualityOfTheConnection) {
    HudStage stage;
    HudView::NetworkFigures figures;
    // The HUD asks this function for the figures, so the test only changes the variable and lets
    // time pass.
    stage.Hud.Network = [&] { return figures; };
    stage.Hud.SetNetwork(true, false);
    // A round trip of 0 shows as a plain "Online". 89.4 is rounded to 89 and still green, while 90
    // is already yellow and 180 red.
    const struct {
        float RoundTrip;
        const char* Text;
        Color Globe;
    } steps[] = {{0, "Online", {0.75f, 0.75f, 0.85f}},
                 {89.4f, "89 ms", {0.45f, 0.95f, 0.5f}},
                 {90, "90 ms", {1, 0.85f, 0.4f}},
                 {180, "180 ms", {1, 0.45f, 0.45f}}};
    for (const auto& step : steps) {
        figures.RoundTrip = step.RoundTrip;
        stage.Run(0.6f);
        EXPECT_EQ(stage.TextOf("Network"), step.Text);
        EXPECT_EQ(stage.Find("Network").Find("Icon")->Get<Image>()->Tint(), step.Globe);
    }
    figures.Players = 5;
    // For a host the number of players replaces the round trip, although that is still 180.
    stage.Hud.SetNetwork(true, true);
    stage.Frame();
    EXPECT_EQ(stage.TextOf("Network"), "Host · 5");
    stage.Hud.SetNetwork(false, false);
    EXPECT_FALSE(stage.Shows("Network"));
}
} // namespace
