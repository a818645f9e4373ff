/*
 * Sends touches, mouse moves and wheel turns through the canvas and checks which objects hear
 * which events, in which order. Area creates rectangles that can be hit, and Put adds components
 * that write each event they record into one shared list, heard. A test moves fingers with
 * TouchScreen or feeds Input directly and then runs a frame, which delivers the events. Take
 * returns the notes so far and empties the list, so each comparison covers only what happened
 * since the last one.
 */
#include "engine/base/Log.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/ClipArea.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Pointer.h"
#include "tests/support/TouchScreen.h"

#include <gtest/gtest.h>

namespace {
using Notes = std::vector<std::string>;

// Records events as "<name> pressed". Each derived component handles other kinds of events.
struct Note : Component {
    // Must be set before the first event, because Hears uses it unchecked. Put does so.
    Notes* Heard = nullptr;
    // Optional. Lets a test react in the middle of an event, for example by destroying the object
    // or throwing.
    std::function<void(const std::string& what, const PointerEvent& event)> Then;

    void Hears(const std::string& what, const PointerEvent& event) {
        // The note is written before Then runs, so it remains even if Then throws or destroys this
        // object.
        Heard->push_back(Object().Name() + " " + what);
        if (Then) Then(what, event);
    }
};
struct Button : Note, PressHandler, ReleaseHandler, ClickHandler {
    void PointerPressed(const PointerEvent& event) override { Hears("pressed", event); }
    void PointerReleased(const PointerEvent& event) override { Hears("released", event); }
    void PointerClicked(const PointerEvent& event) override { Hears("clicked", event); }
};
struct Hover : Note, EnterHandler, ExitHandler {
    void PointerEntered(const PointerEvent& event) override { Hears("entered", event); }
    void PointerLeft(const PointerEvent& event) override { Hears("left", event); }
};
// Adds up the horizontal way of a drag without noting each step, so the notes do not depend on the
// number of frames a drag takes.
struct List : Note, DragHandler, WheelHandler {
    float Way = 0;
    void DragBegan(const PointerEvent& event) override { Hears("taken", event); }
    void Dragged(const PointerEvent& event) override { Way += event.Delta.x; }
    void DragEnded(const PointerEvent& event) override { Hears("let go", event); }
    void WheelTurned(const PointerEvent& event) override { Hears("turned", event); }
};

struct PointerTest : testing::Test {
    Notes heard;
    TouchScreen screen;
    Canvas& canvas = Canvas::Create("Canvas", nullptr, 0);

    // Creates a rectangle that receives touches, placed by screen pixels.
    static RectTransform& Area(std::string name, RectTransform& parent, Rect pixels) {
        RectTransform& rect = RectTransform::Create(std::move(name), parent);
        // A new rectangle hangs from the centre of its parent, so its position counts from there.
        // On a canvas of 1600 x 900, pixels {100, 100, 200, 100} have their centre at (200, 150),
        // which gives the position (-600, -300).
        rect.SetPosition(parent.FromScreen(pixels.Center()) - parent.LocalRect().Center());
        // Works as the plain size because both anchors are at the same point. Parents must not be
        // scaled, as the size is taken over in pixels.
        rect.SetSizeDelta(pixels.Size());
        rect.Object().Add<HitArea>();
        return rect;
    }
    template <class T> T& Put(RectTransform& rect) {
        T& note = rect.Object().Add<T>();
        note.Heard = &heard;
        return note;
    }
    Notes Take() { return std::exchange(heard, {}); }
};
} // namespace

TEST_F(PointerTest, AListMadeOfButtonsClicksAndScrolls) {
    RectTransform& list = Area("list", canvas.Rect(), {0, 0, 800, 400});
    RectTransform& button = Area("button", list, {100, 100, 200, 100});
    // The button handles no drags or wheel turns, so these must pass on to its parent, the list.
    List& scroll = Put<List>(list);
    Put<Button>(button);

    screen.Tap({150, 150});
    EXPECT_EQ(Take(), (Notes{"button pressed", "button released", "button clicked"}));

    screen.Press({150, 150});
    screen.Drag({155, 150}); // a slight movement of the finger is no drag yet
    EXPECT_EQ(Take(), Notes{"button pressed"});
    screen.Drag({250, 150}, 5);
    // The list takes the finger away from the button: the button is released first and gets no
    // click later, even though the finger never leaves it.
    EXPECT_EQ(Take(), (Notes{"button released", "list taken"}));
    EXPECT_NEAR(scroll.Way, 100, 12); // the whole way minus the drag threshold
    screen.Lift();                    // lifts the finger while it is still over the button
    EXPECT_EQ(Take(), Notes{"list let go"});

    // The mouse is over the button, but the nearest object that handles the wheel is the list.
    Input::FeedMouse(Vec2(150, 150));
    Input::FeedWheel({0, 1});
    screen.Frame();
    EXPECT_EQ(Take(), Notes{"list turned"});
}

TEST_F(PointerTest, AFingerThatSlidesOffReleasesWithoutAClick) {
    Put<Button>(Area("button", canvas.Rect(), {100, 100, 200, 100}));
    Put<Button>(Area("other", canvas.Rect(), {400, 100, 200, 100}));
    screen.Press({150, 150});
    screen.Drag({450, 150}, 3);
    EXPECT_EQ(Take(), Notes{"button pressed"});
    screen.Lift();
    // The release goes to the object that was pressed, not to the one now under the finger. A
    // click needs both to be the same, so "other" hears nothing at all.
    EXPECT_EQ(Take(), Notes{"button released"});
}

TEST_F(PointerTest, FingersAreIndependent) {
    Put<Button>(Area("button", canvas.Rect(), {100, 100, 200, 100}));
    screen.Press({150, 150}, 1);
    screen.Press({250, 150}, 2);
    // Finger 1 leaves the button and loses its click, while finger 2 stays and still gets one.
    // Each finger must therefore remember its own press.
    screen.Drag({500, 500}, 1, 1);
    screen.Lift(1);
    EXPECT_EQ(Take(), (Notes{"button pressed", "button pressed", "button released"}));
    screen.Lift(2);
    EXPECT_EQ(Take(), (Notes{"button released", "button clicked"}));
}

TEST_F(PointerTest, ASlowFrameLosesNoClicks) {
    Put<Button>(Area("button", canvas.Rect(), {100, 100, 200, 100}));
    const auto clicked = Notes{"button pressed", "button released", "button clicked"};
    // Press and release arrive before a single frame. Looking only at the latest state would show
    // a finger that is up and miss the tap.
    Input::FeedTouch(0, {150, 150}, true);
    Input::FeedTouch(0, {150, 150}, false);
    screen.Frame();
    EXPECT_EQ(Take(), clicked);

    Input::FeedMouse(Vec2(150, 150));
    Input::FeedMouse(MouseButton::Left, true);
    Input::FeedMouse(MouseButton::Left, false);
    // The click belongs to the place where the mouse button changed, (150, 150), and not to the
    // last known position.
    Input::FeedMouse(Vec2(700, 700)); // the mouse has already moved on
    screen.Frame();
    EXPECT_EQ(Take(), clicked);
}

TEST_F(PointerTest, APopupBlocksEverythingBelowIt) {
    RectTransform& button = Area("button", canvas.Rect(), {100, 100, 200, 100});
    Put<Button>(button);
    screen.Press({150, 150});
    // A popup opens under the finger.
    Canvas& popup = Canvas::Create("Popup", nullptr, 10);
    RectTransform& backdrop = Area("backdrop", popup.Rect(), {0, 0, 1600, 900});
    Ref<SceneObject> pressedOn;
    // Remembers the object that was hit, which can be a child of the one whose handler runs.
    Put<Button>(backdrop).Then = [&](const std::string&, const PointerEvent& event) { pressedOn = event.Pressed; };
    RectTransform& card = Area("card", backdrop, {100, 100, 800, 600});
    screen.Lift();
    // The button still learns that its press is over, but the popup is now under the finger, so
    // there is no click. The backdrop hears nothing, because the press did not begin there.
    EXPECT_EQ(Take(), (Notes{"button pressed", "button released"}));

    screen.Tap({150, 150}); // the card ignores taps, so its parent, the backdrop, receives them
    EXPECT_EQ(Take(), (Notes{"backdrop pressed", "backdrop released", "backdrop clicked"}));
    EXPECT_EQ(pressedOn, &card.Object());

    // Order -1 puts the popup below the first canvas, which has order 0, so the button is hit
    // again. Later the popup is back on top but lets pointers through, with the same result.
    popup.SetOrder(-1);
    screen.Tap({150, 150});
    EXPECT_EQ(Take().front(), "button pressed");
    popup.SetOrder(10);
    popup.SetCatchesPointers(false);
    screen.Tap({150, 150});
    EXPECT_EQ(Take().front(), "button pressed");
}

TEST_F(PointerTest, HitTestsRespectPaddingClipsAndGroups) {
    RectTransform& window = Area("window", canvas.Rect(), {0, 0, 400, 400});
    RectTransform& inner = Area("inner", window, {300, 300, 200, 200});
    HitArea& area = *inner.Object().Get<HitArea>();
    // Hits are listed from the front to the back, so the first one is what a finger would touch.
    const auto top = [](Vec2 pixel) {
        const auto& hits = Pointers::HitAll(pixel);
        return hits.empty() ? "" : hits.front()->Object().Name();
    };
    EXPECT_EQ(top({350, 350}), "inner");
    EXPECT_EQ(Pointers::HitAll({350, 350}).size(), 2u);
    EXPECT_FALSE(Pointers::IsOverUi({520, 350}));
    // The inner area ends at x = 500. A padding of 30 on the right extends it to 530, which takes
    // in the pixel at 520.
    area.SetPointerPadding({0, 0, 30, 0});
    EXPECT_EQ(top({520, 350}), "inner");
    // An invisible area still receives touches; the tint plays no part in hit tests.
    area.SetTint(Color::Clear);
    EXPECT_EQ(top({520, 350}), "inner");

    ClipArea& clip = window.Object().Add<ClipArea>();
    // The window ends at 400, so its clip cuts off the hit at 450, although the inner area reaches
    // further.
    EXPECT_FALSE(Pointers::IsOverUi({450, 350}));
    clip.SetEnabled(false);
    EXPECT_EQ(top({450, 350}), "inner");

    CanvasGroup& group = inner.Object().Add<CanvasGroup>();
    group.SetCatchesPointers(false);
    // From here on, a group, a disabled area and a scale of 0 each take the inner area out of the
    // test, and the window behind it is hit instead.
    EXPECT_EQ(top({350, 350}), "window");
    group.SetCatchesPointers(true);
    area.SetEnabled(false);
    EXPECT_EQ(top({350, 350}), "window");
    area.SetEnabled(true);
    inner.SetScale(0);
    EXPECT_EQ(top({350, 350}), "window");
}

TEST_F(PointerTest, ADisabledGroupIgnoresPressesButLetsListsScroll) {
    RectTransform& list = Area("list", canvas.Rect(), {0, 0, 800, 400});
    RectTransform& card = Area("card", list, {0, 0, 400, 400});
    Put<List>(list);
    Put<Button>(card);
    // Unlike a group that does not catch pointers, this one can still be hit. Only the button in
    // it stays silent, and the drag passes on to the list.
    card.Object().Add<CanvasGroup>().SetInteractable(false);
    screen.Press({100, 100});
    screen.Drag({300, 100});
    screen.Lift();
    EXPECT_EQ(Take(), (Notes{"list taken", "list let go"}));
}

TEST_F(PointerTest, AButtonHiddenWhilePressedIsReleasedWithoutAClick) {
    RectTransform& button = Area("button", canvas.Rect(), {100, 100, 200, 100});
    Put<Button>(button);
    screen.Press({150, 150});
    button.Object().SetActive(false);
    // Runs a frame while the button is inactive. It is active again before the finger lifts, so
    // the click is missing because of the interruption and not because the button is gone.
    screen.Frame();
    button.Object().SetActive(true);
    screen.Lift();
    EXPECT_EQ(Take(), (Notes{"button pressed", "button released"}));
}

TEST_F(PointerTest, AHandlerMayDestroyItselfAtAnyPoint) {
    for (const std::string when : {"pressed", "released", "clicked"}) {
        // Each round needs a new button, since the handler has destroyed the last one.
        RectTransform& button = Area("button", canvas.Rect(), {100, 100, 200, 100});
        Put<Button>(button).Then = [&](const std::string& what, const PointerEvent&) {
            if (what == when) button.Object().Destroy();
        };
        screen.Tap({150, 150});
        // The last note must be the event that destroyed the button: nothing may reach it
        // afterwards.
        EXPECT_EQ(Take().back(), "button " + when);
    }
}

TEST_F(PointerTest, AHandlerThatThrowsDoesNotStopOthers) {
    const Log::Recorder log;
    RectTransform& button = Area("button", canvas.Rect(), {100, 100, 200, 100});
    Put<Button>(button).Then = [](const std::string& what, const PointerEvent&) {
        if (what == "released") throw std::runtime_error("squashed");
    };
    Put<Button>(button); // a second handler on the same object
    screen.Tap({150, 150});
    // Two handlers with three events each make six notes. The one that throws counts as well,
    // because it writes its note first.
    EXPECT_EQ(Take().size(), 6u);
    EXPECT_EQ(log.Count("[Pointer] button: squashed"), 1);
}

TEST_F(PointerTest, TheMouseHoversAndATouchEntersWhatItPresses) {
    RectTransform& one = Area("one", canvas.Rect(), {0, 0, 100, 100});
    RectTransform& two = Area("two", canvas.Rect(), {100, 0, 100, 100});
    Put<Hover>(one);
    Put<Hover>(two);
    Input::FeedMouse(Vec2(50, 50));
    // The second frame shows that a resting mouse does not enter again.
    screen.Frame(2);
    Input::FeedMouse(Vec2(150, 50));
    screen.Frame(2);
    EXPECT_EQ(Take(), (Notes{"one entered", "one left", "two entered"}));
    two.Object().SetActive(false);
    screen.Frame();
    // An object has to hear that the pointer left even though it has just become inactive.
    EXPECT_EQ(Take(), Notes{"two left"});

    // Some devices report a touch as a mouse, too. That mouse stays where the finger was lifted.
    Input::FeedTouch(0, {50, 50}, true);
    Input::FeedMouse(Vec2(50, 50));
    screen.Frame();
    EXPECT_EQ(Take(), Notes{"one entered"});
    screen.Lift();
    screen.Frame(3);
    // The mouse still rests on "one" for three frames, but it must not enter again after the touch
    // has gone.
    EXPECT_EQ(Take(), Notes{"one left"});
}

TEST_F(PointerTest, ATouchAlsoReportedAsAMouseClicksOnce) {
    Put<Button>(Area("button", canvas.Rect(), {100, 100, 200, 100}));
    int clicks = 0;
    const auto count = [&] {
        // Take empties the list, so adding up never counts a click twice.
        for (const std::string& note : Take()) clicks += note == "button clicked";
    };
    // The mouse events may come a frame before the touch.
    Input::FeedMouse(Vec2(150, 150));
    Input::FeedMouse(MouseButton::Left, true);
    screen.Frame();
    Input::FeedTouch(0, {150, 150}, true);
    screen.Frame(3);
    // The mouse button goes up before the finger does. Both describe the same tap, so together
    // they may cause one click only.
    Input::FeedMouse(MouseButton::Left, false);
    screen.Frame();
    screen.Lift();
    screen.Frame(2);
    count();
    EXPECT_EQ(clicks, 1);
    screen.Click({150, 150});
    count();
    EXPECT_EQ(clicks, 2);
}

TEST_F(PointerTest, LosingTheFocusIsNoClick) {
    RectTransform& list = Area("list", canvas.Rect(), {0, 0, 800, 400});
    RectTransform& button = Area("button", list, {100, 100, 200, 100});
    Put<List>(list);
    Put<Button>(button);
    screen.Press({150, 150}, 0);
    // Starts right of the button, which ends at 300, so the second finger can drag the list while
    // the first one keeps the button pressed.
    screen.Press({600, 150}, 1);
    screen.Drag({700, 150}, 1, 1);
    Input::ReleaseAll();
    screen.Frame(2);
    // Finger 0 is still over the button, yet its release does not count as a click. The drag of
    // finger 1 ends properly too.
    EXPECT_EQ(Take(), (Notes{"button pressed", "list taken", "button released", "list let go"}));
}

TEST_F(PointerTest, CancelledPressesDoNothingUntilPressedAgain) {
    RectTransform& list = Area("list", canvas.Rect(), {0, 0, 800, 400});
    Put<List>(list);
    Button& button = Put<Button>(Area("button", list, {100, 100, 200, 100}));
    screen.Press({150, 150});
    Pointers::Cancel();
    // Moves far enough for a drag, but a cancelled finger no longer starts one. Lifting it adds no
    // second release.
    screen.Drag({300, 150}, 3);
    screen.Lift();
    EXPECT_EQ(Take(), (Notes{"button pressed", "button released"}));
    screen.Tap({150, 150});
    EXPECT_EQ(Take().size(), 3u);
    button.Then = [](const std::string& what, const PointerEvent&) {
        if (what == "released") Pointers::Cancel();
    };
    screen.Tap({150, 150}); // cancelled between the release and the click
    EXPECT_EQ(Take(), (Notes{"button pressed", "button released"}));
}
