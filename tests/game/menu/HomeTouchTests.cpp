/*
 * Drives the home screen's touch handling and the floating name tag through a simulated UI stage.
 * Presses, drags and lifts go in at screen points, and the results are read from callbacks, from
 * the tag's rectangle and from the opacity of its group. Animations only advance when the stage
 * runs, so each check on them follows a Run long enough for the fade or move.
 */
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Label.h"
#include "game/menu/FloatingTag.h"
#include "game/menu/SceneTouchCatcher.h"
#include "game/player/GuestAccount.h"
#include "game/ui/Ui.h"
#include "game/ui/UiButton.h"
#include "game/ui/UiRoot.h"
#include "game/ui/UiToasts.h"
#include "tests/game/support/UiStage.h"
#include "tests/support/TemporaryFolder.h"

#include <gtest/gtest.h>

TEST(SceneTouch, ReceivesOnlyTouchesThatMissAllControls) {
    UiStage stage;
    std::vector<Vec2> taps;
    float dragged = 0;
    int ends = 0;
    SceneTouchCatcher& catcher = SceneTouchCatcher::Create(UiStage::Page());
    catcher.Tapped = [&](Vec2 point) { taps.push_back(point); };
    catcher.DraggedBy = [&](float pixels) { dragged += pixels; };
    catcher.DragDone = [&] { ++ends; };
    UiButton& button = Ui::CreateButton("Play", UiStage::Page(), {"menu.play"}, {.Size = {300, 66}});

    stage.Tap({300, 200});
    EXPECT_EQ(taps, std::vector{Vec2(300, 200)});
    // The button takes this tap, so the count of taps on the scene stays at one.
    stage.Tap(button.Object());
    EXPECT_EQ(taps.size(), 1u);

    stage.Press(Vec2(300, 200));
    // Only the sideways way counts, with its sign: 200 to the right and 50 back make 150, and the
    // 60 upwards add nothing.
    stage.Drag({500, 260}, 5);
    stage.Drag({450, 260}, 5);
    stage.Lift();
    EXPECT_NEAR(dragged, 150, 15); // the whole way minus the threshold at which a touch becomes a drag
    EXPECT_EQ(ends, 1);
    EXPECT_EQ(taps.size(), 1u);
    // A finished drag gives no tap, and it must not swallow the next one either.
    stage.Tap({300, 200});
    EXPECT_EQ(taps.size(), 2u);
}

// A name tag over a point of the screen that tests can move.
class NameTag : public testing::Test {
protected:
    // Members are built in this order: the page belongs to the stage, and the tag is created
    // inside the page.
    UiStage stage;
    TemporaryFolder folder;
    RectTransform& page = UiStage::Page();
    FloatingTag& tag = FloatingTag::Create(page, page);
    CanvasGroup& group = *tag.Object().Get<CanvasGroup>();
    Vec2 point{500, 300};

    NameTag() {
        tag.ScreenPoint = [this] { return point; };
    }
};

TEST_F(NameTag, FloatsOverItsPointAndFitsTheName) {
    const auto& rect = *tag.Object().Get<RectTransform>();
    // The width is held between 120 and 420. The shortest name gets the lower limit and the
    // longest the upper one, and even there the text must fit uncut.
    for (const auto& [name, least, most] :
         {std::tuple("I", 120, 121), {"Wobbles", 130, 260}, {"Wobbledywobblewobbledywobble", 419, 420}}) {
        GuestAccount::Create("Somebody");
        GuestAccount::Current()->Name = name;
        tag.RefreshName();
        EXPECT_GE(rect.Size().x, static_cast<float>(least)) << name;
        EXPECT_LE(rect.Size().x, static_cast<float>(most)) << name;
        EXPECT_FALSE(tag.Object().Find("Label")->Get<Label>()->IsTruncated()) << name;
    }
    for (float passed = 0; passed < 3; passed += 0.1f) {
        point.x += 5;
        stage.Run(0.1f);
        const Vec2 foot = rect.ToScreen({0, 0});
        EXPECT_NEAR(foot.x, point.x, 0.5f);
        // The tag bobs, so its foot may be 1.5 to 10.5 pixels above the point.
        EXPECT_NEAR(foot.y, point.y + 6, 4.5f);
    }
    tag.Alpha = 0;
    stage.Run(0.25f);
    EXPECT_EQ(group.Alpha(), 0);
}

TEST_F(NameTag, HidesOnlyWhileAToastLiesOverIt) {
    const RectTransform& layer = UiRoot::ToastLayer();
    // The middle of the first toast slot, measured from the top edge of the layer and converted to
    // the screen.
    const Vec2 toast = layer.ToScreen({layer.LocalRect().Center().x, layer.LocalRect().YMax() + UiToasts::SlotY(0)});
    // A tag 20 pixels below the toast has to vanish, and one 200 pixels below stays visible.
    for (const auto& [below, alpha] : {std::pair(20.0f, 0.0f), {200.0f, 1.0f}}) {
        point = toast - Vec2(0, below);
        // Gives the tag time to settle at its new point before the toast appears.
        stage.Run(0.5f);
        UiToasts::Show("Copied!");
        stage.Run(1);
        EXPECT_EQ(group.Alpha(), alpha) << below;
        stage.Run(UiToasts::UsualDuration);
        EXPECT_EQ(group.Alpha(), 1) << below;
    }
}
