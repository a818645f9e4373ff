#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Graphic.h"
#include "game/core/NorbleAbility.h"
#include "game/core/NorbleBody.h"
#include "game/core/PlayerController.h"
#include "game/hud/HudView.h"
#include "tests/support/TouchScreen.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

namespace {
constexpr float Unit = 900; // pixels: the shorter side of the screen

// One creature on an endless floor, controlled by touches and keys on a test screen.
struct Steering : testing::Test {
    struct Loop : Component {
        std::function<void()> Frame;
        void Update() override { Frame(); }
    };

    TouchScreen screen;
    HudView hud;
    PlayerController controller{hud};
    NorbleBody& body = SceneObject::Create("Norble").Add<NorbleBody>();
    std::vector<Vec2> dashes;

    Steering() {
        body.ApplyClass(&NorbleClasses::OrDefault("jelly"), 1);
        body.ResetAt({0, 3}); // places the creature so that it faces down
        body.DashCooldown = 0;
        body.Ability->Recharge();
        body.DashStarted.Add([this](NorbleBody&, Vec2 way) { dashes.push_back(way); });
        controller.Body = body;
        SceneObject::Create("Loop").Add<Loop>().Frame = [this] {
            InputBridge::Poll();
            controller.Tick(TouchScreen::FrameTime);
        };
    }
};

testing::AssertionResult Near(Vec2 actual, Vec2 wanted) {
    if (glm::length(actual - wanted) < 0.02f) return testing::AssertionSuccess();
    return testing::AssertionFailure() << fmt::format("({:.2f}, {:.2f}) is not ({:.2f}, {:.2f})", actual.x, actual.y,
                                                      wanted.x, wanted.y);
}

TEST_F(Steering, AFlickDashes) {
    struct {
        const char* What;
        Vec2 Way; // in shares of the screen's shorter side
        int Frames;
        bool Dashes;
    } const flicks[] = {
        {"a quick one", {0.1f, 0}, 6, true},
        {"a short one", {0.05f, 0}, 6, false},
        {"a slow one", {0, 0.12f}, 20, false},
        {"within two frames", {0, -0.1f}, 1, true},
        {"upward to the left", {-0.1f, 0.1f}, 5, true},
    };
    for (const auto& flick : flicks) {
        SCOPED_TRACE(flick.What);
        dashes.clear();
        screen.Press({400, 300});
        screen.Drag(Vec2(400, 300) + flick.Way * Unit, flick.Frames);
        screen.Lift();
        ASSERT_EQ(dashes.size(), flick.Dashes ? 1u : 0u);
        if (flick.Dashes) EXPECT_TRUE(Near(dashes.front(), glm::normalize(flick.Way)));
        screen.Frame(30);
    }
}

TEST_F(Steering, AFlickCountsWithinASingleSlowFrame) {
    Input::FeedTouch(0, {400, 300}, true);
    Input::FeedTouch(0, {520, 300}, true);
    Input::FeedTouch(0, {520, 300}, false);
    screen.Frame();
    ASSERT_EQ(dashes.size(), 1u);
    EXPECT_TRUE(Near(dashes.front(), Vec2(1, 0)));

    screen.Frame(30);
    Input::FeedMouse({400, 300});
    Input::FeedMouse(MouseButton::Left, true);
    Input::FeedMouse({400, 420});
    Input::FeedMouse(MouseButton::Left, false);
    screen.Frame();
    ASSERT_EQ(dashes.size(), 2u);
    EXPECT_TRUE(Near(dashes.back(), Vec2(0, 1)));
}

TEST_F(Steering, AFastPullDashesWithoutLifting) {
    screen.Press({400, 300});
    screen.Drag({430, 300}, 12);
    EXPECT_TRUE(dashes.empty());
    screen.Drag({430, 720}, 7);
    ASSERT_EQ(dashes.size(), 1u) << "once, though it goes on";
    EXPECT_GT(dashes.front().y, 0.9f);
    screen.Lift();
    EXPECT_EQ(dashes.size(), 1u) << "the end of the same pull is no second flick";
}

TEST_F(Steering, AFingerHeldStillMakesTheBodyThinUntilItLifts) {
    screen.Press({400, 300});
    screen.Frame(15);
    EXPECT_FALSE(body.WantsThin);
    screen.Frame(9);
    EXPECT_TRUE(body.WantsThin);
    screen.Drag({480, 300}, 20);
    EXPECT_TRUE(body.WantsThin);
    EXPECT_GT(body.MoveInput.x, 0.7f);
    screen.Lift();
    EXPECT_FALSE(body.WantsThin);

    screen.Press({400, 300});
    screen.Drag({400 + 0.03f * Unit, 300}, 10); // the finger moved first, so it steers instead
    screen.Frame(60);
    EXPECT_FALSE(body.WantsThin);
}

TEST_F(Steering, PushesHarderTowardTheRimOfTheStick) {
    const float radius = controller.JoystickRadius * Unit;
    screen.Press({400, 300});
    for (const auto& [share, push] : {std::pair(0.1f, 0.0f), {0.57f, 0.5f}, {1.0f, 1.0f}, {2.5f, 1.0f}}) {
        screen.Drag({400, 300 - share * radius}, 20);
        EXPECT_TRUE(Near(body.MoveInput, Vec2(0, -push))) << share;
    }
}

TEST_F(Steering, ATouchThatBeganOnAButtonNeverSteers) {
    RectTransform& button = RectTransform::Create("Button", Canvas::Create("Canvas", nullptr, 0).Rect());
    button.SetAnchor({1, 0});
    button.SetPosition({-100, 100});
    button.SetSizeDelta({120, 120});
    button.Object().Add<HitArea>();

    screen.Press({1500, 100});
    screen.Drag({1100, 400}, 5); // leaves the button as fast as a flick
    screen.Frame(30);
    EXPECT_TRUE(Near(body.MoveInput, Vec2(0.0f)));
    screen.Press({400, 300}, 1); // another finger steers meanwhile
    screen.Drag({600, 300}, 20, 1);
    EXPECT_TRUE(Near(body.MoveInput, Vec2(1, 0)));
    screen.Lift();
    screen.Lift(1);
    EXPECT_TRUE(dashes.empty());
    EXPECT_FALSE(body.WantsThin);

    Input::FeedTouch(2, {1500, 100}, true); // touch and flick come in one frame
    Input::FeedTouch(2, {1100, 400}, true);
    screen.Frame();
    screen.Frame(5);
    EXPECT_TRUE(Near(body.MoveInput, Vec2(0.0f)));
}

TEST_F(Steering, AFingerHeldDuringAPauseMustPressAgain) {
    screen.Press({400, 300});
    screen.Drag({600, 300}, 20);
    controller.Cancel();
    EXPECT_TRUE(Near(body.MoveInput, Vec2(0.0f)));
    screen.Drag({600, 500}, 20);
    EXPECT_TRUE(Near(body.MoveInput, Vec2(0.0f)));
    screen.Lift();
    screen.Press({400, 300});
    screen.Drag({400, 500}, 20);
    EXPECT_TRUE(Near(body.MoveInput, Vec2(0, 1)));
}

TEST_F(Steering, KeysSteerDashAndSqueezeToo) {
    const auto hold = [this](std::initializer_list<Key> keys) {
        Input::ReleaseAll();
        for (const Key key : keys) Input::FeedKey(key, true);
        screen.Frame();
    };
    hold({Key::W});
    EXPECT_TRUE(Near(body.MoveInput, Vec2(0, 1)));
    hold({Key::Left, Key::Down, Key::LeftShift});
    EXPECT_TRUE(Near(body.MoveInput, glm::normalize(Vec2(-1, -1))));
    EXPECT_TRUE(body.WantsThin);
    hold({Key::W, Key::S, Key::D, Key::Space});
    ASSERT_EQ(dashes.size(), 1u);
    EXPECT_TRUE(Near(dashes.front(), Vec2(1, 0))) << "opposite keys cancel";
    hold({Key::E});
    EXPECT_EQ(body.Ability->Uses, 1);
    hold({});
    body.Facing = {0, -1};
    hold({Key::Space});
    EXPECT_TRUE(Near(dashes.back(), Vec2(0, -1))) << "standing still it dashes where it looks";
}

TEST_F(Steering, ActionsWithoutControlAreNotDoneLater) {
    body.ControlEnabled = false;
    screen.Strike(Key::Space);
    controller.RequestAbility();
    screen.Frame();
    body.ControlEnabled = true;
    screen.Frame(5);
    EXPECT_TRUE(dashes.empty());
    EXPECT_EQ(body.Ability->Uses, 0);
}
} // namespace
