/*
 * Plays fingers and passing time against popups and toasts on a simulated stage. A test opens a
 * popup, taps or presses by way of the stage, lets time pass with Run or Frame, and then reads
 * what became of it: whether it is closing, which callbacks ran, and how often the stack of popups
 * reported a change. The later tests follow the toasts, which share the screen with popups and
 * have to move, wait or drop out when room is short.
 */
#include "game/ui/UiPopup.h"

#include "engine/ui/CanvasGroup.h"
#include "game/ui/Ui.h"
#include "game/ui/UiButton.h"
#include "game/ui/UiRoot.h"
#include "game/ui/UiToasts.h"
#include "tests/game/support/UiStage.h"

#include <gtest/gtest.h>
#include <set>

namespace {
// The stage is a member, so it exists before the constructor adds its listener.
struct PopupTest : testing::Test {
    UiStage stage;
    int changes = 0;
    static constexpr Vec2 Corner{20, 20}; // a point outside of every popup's card

    PopupTest() {
        UiPopups::StackChanged.Add([this] { ++changes; });
    }
    // Searches the layer again on each call, so a toast that has expired shows up as null instead
    // of a stale pointer.
    static RectTransform* Toast() {
        SceneObject* toast = UiRoot::ToastLayer().Object().Find("Toast");
        return toast ? toast->Get<RectTransform>() : nullptr;
    }
};

TEST_F(PopupTest, ClosesOnATapBesideItsCard) {
    UiPopup& popup = UiPopup::Open("Popup", "settings.title");
    stage.Tap(Corner);
    EXPECT_FALSE(popup.IsClosing()) << "that tap was meant for what lay below";
    stage.Run(0.5f);
    stage.Tap(popup.Card().Object());
    // The finger goes down on the card and is lifted beside it. Where the press began decides, so
    // this is no tap outside.
    stage.Press(popup.Card().Object());
    stage.Drag(Corner);
    stage.Lift();
    EXPECT_FALSE(popup.IsClosing());
    popup.Dismissable = false;
    stage.Tap(Corner);
    // Dismissable holds off CloseTop as well, which returns false when it has closed nothing.
    EXPECT_FALSE(UiPopups::CloseTop());
    popup.Dismissable = true;
    stage.Tap(Corner);
    EXPECT_FALSE(UiPopups::AnyOpen());
    bool closed = false;
    // Set after the closing tap and still called: AnyOpen turns false at once, while Closed waits
    // until the popup has finished closing.
    popup.Closed = [&] { closed = true; };
    stage.Run(0.3f);
    EXPECT_TRUE(closed);
    // One change for opening and one for closing. The refused taps and the end of the closing add
    // none.
    EXPECT_EQ(changes, 2);
}

// While a popup is open, music is muffled. So every way in which a popup can disappear must be reported.
TEST_F(PopupTest, ReportsWhenItIsDestroyedWithoutClosing) {
    UiPopup& popup = UiPopup::Open("Popup", "");
    // This closing is reported before the counter is reset, so the one change below comes from the
    // destruction alone.
    UiPopup::Open("Other", "").Close();
    changes = 0;
    popup.Object().Destroy();
    EXPECT_EQ(changes, 1);
    EXPECT_FALSE(UiPopups::AnyOpen());
}

TEST_F(PopupTest, AcceptsOnlyOneAnswer) {
    std::string answers;
    UiPopup& popup = UiPopups::Confirm(
        "gallery.confirm.title", "gallery.confirm.message", {}, "gallery.confirm.yes", [&] { answers += "yes "; },
        [&] { answers += "no "; });
    stage.Run(0.6f);
    const SceneObject& no = *popup.Footer().Object().Find("Button0");
    const SceneObject& yes = *popup.Footer().Object().Find("Button1");
    // Two fingers hold both buttons at once. The second is lifted first, so its answer is taken
    // and starts the closing.
    stage.Press(no, 1);
    stage.Press(yes, 2);
    stage.Lift(2);
    stage.Lift(1); // ignored, because the popup is already closing
    stage.Run(0.3f);
    EXPECT_EQ(answers, "yes ");
}

TEST_F(PopupTest, ClosingUnderAFingerIsNoClick) {
    UiPopup& popup = UiPopups::Alert("gallery.alert.title", "gallery.alert.message");
    int clicks = 0;
    stage.Run(0.6f);
    popup.CloseButton().Clicked = [&] { ++clicks; };
    stage.Press(popup.CloseButton().Object());
    // Closed by code while the finger is still down. The lift comes half a second later and must
    // not reach the handler.
    popup.Close();
    stage.Run(0.5f);
    stage.Lift();
    EXPECT_EQ(clicks, 0);
}

TEST_F(PopupTest, DoesNotFlashWhenClosedAtOnce) {
    UiPopup& popup = UiPopup::Open("Popup", "");
    const CanvasGroup& card = *popup.Card().Object().Get<CanvasGroup>();
    // One frame leaves the card partly faded in. The closing has to fade from that value, since
    // starting from full opacity would raise alpha above it.
    stage.Frame();
    const float seen = card.Alpha();
    popup.Close();
    stage.Frame();
    EXPECT_LE(card.Alpha(), seen);
}

TEST_F(PopupTest, MovesToastsOutOfItsWay) {
    UiToasts::Show("Hello");
    stage.Run(1);
    EXPECT_NEAR(Toast()->Position().y, -UiToasts::UsualTop, 1);
    UiPopup::Open("Small", "", UiArt::Paper, {600, 300});
    stage.Run(1);
    // The position counts down from the upper edge as a negative number. Adding the height of the
    // layer turns it into a distance from the lower edge: -800 in a layer 900 high gives 100.
    EXPECT_NEAR(Toast()->Position().y + UiRoot::ToastLayer().Size().y, UiToasts::UsualBottom, 1);
    UiPopup& tall = UiPopup::Open("Tall", "", UiArt::Paper, {600, 740});
    EXPECT_TRUE(UiToasts::Held());
    stage.Run(5); // a toast that is held back does not expire
    ASSERT_TRUE(Toast());
    tall.Close();
    stage.Run(0.4f);
    EXPECT_TRUE(Toast());
    stage.Run(3);
    EXPECT_FALSE(Toast());
}

TEST_F(PopupTest, KeepsItsButtonsFreeOfToasts) {
    UiPopup& popup = UiPopup::Open("Prize", "", UiArt::Paper, {600, 560}, 96);
    for (const char* text : {"one", "two", "three"}) UiToasts::Show(text);
    // Only heights are compared. A visible toast passes when its lower edge is above the card's
    // upper edge, so one that sits below the card would fail, too.
    const auto covers = [&](const RectTransform& toast) {
        return toast.Object().Get<CanvasGroup>()->Alpha() > 0
               && toast.ScreenRect().YMax() > popup.Card().ScreenRect().Y;
    };
    std::set<std::string> seen;
    for (int step = 0; step < 100; ++step) {
        stage.Run(0.1f);
        std::vector<CanvasGroup*> toasts;
        UiRoot::ToastLayer().Object().Collect(toasts);
        for (const CanvasGroup* toast : toasts) {
            EXPECT_FALSE(covers(*toast->Object().Get<RectTransform>())) << step;
            // Counts a text only at full opacity, so a toast that never fades in completely would
            // be missing from the set.
            if (toast->Alpha() == 1) seen.insert(toast->Object().Find("Text")->Get<Label>()->Text());
        }
    }
    EXPECT_EQ(seen.size(), 3u); // all three appear, one after the other
}

TEST_F(PopupTest, HasRoomForThreeToastsBelowAnAlert) {
    UiPopups::Alert("gallery.alert.title", "gallery.alert.message");
    for (const char* text : {"one", "two", "three"}) UiToasts::Show(text);
    stage.Run(1);
    std::vector<CanvasGroup*> toasts;
    UiRoot::ToastLayer().Object().Collect(toasts);
    // Stops here on a wrong number, because the loop below would pass on an empty list.
    ASSERT_EQ(toasts.size(), 3u);
    for (const CanvasGroup* toast : toasts) EXPECT_EQ(toast->Alpha(), 1);
}

TEST(Toasts, ShowTheNewestThreeWithoutReadingMarkup) {
    UiStage stage;
    // One more than the layer keeps, so the oldest drops out and the rest stay in order.
    for (const char* text : {"one", "two", "three", "<color=#FF0000>four"}) UiToasts::Show(text);
    stage.Run(1);
    const SceneObject& layer = UiRoot::ToastLayer().Object();
    std::vector<std::string> shown;
    for (int index = 0; index < layer.ChildCount(); ++index)
        shown.push_back(layer.Child(index).Find("Text")->Get<Label>()->Layout().Shown());
    EXPECT_EQ(shown, (std::vector<std::string>{"two", "three", "<color=#FF0000>four"}));
}

// Messages from the server can have any length.
TEST(Toasts, FitLongTexts) {
    UiStage stage;
    std::string news;
    // The text is never cleared, so it grows to 1, 3, 7 and finally 511 words, and each toast is
    // longer than the one before.
    for (int words = 1; words < 400; words *= 2) {
        for (int word = 0; word < words; ++word) news += "island ";
        UiToasts::Show(news);
        stage.Frame();
        // The newest toast is the last child of the layer.
        const SceneObject& toast = UiRoot::ToastLayer().Object().Child(UiRoot::ToastLayer().Object().ChildCount() - 1);
        const Rect pill = toast.Get<RectTransform>()->LocalRect();
        const Label& text = *toast.Find("Text")->Get<Label>();
        EXPECT_LE(pill.Width, 864);
        EXPECT_LE(text.InkBounds().Width, pill.Width - 100) << words;
        EXPECT_LE(text.InkBounds().Height, pill.Height - 8) << words;
    }
}
} // namespace
