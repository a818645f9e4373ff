/*
 * Drives a text field as a user would, with taps, keys, pasted text and an input method, and
 * checks its text, caret, focus and events. The fixture builds a field with a viewport and two
 * labels and writes the field's events into one list, so that Take lets a test compare their
 * content and order together. Input is fed first and handled when the screen runs a frame; several
 * feeds before one frame stand for a slow one. Positions in the text count bytes of UTF-8, not
 * letters.
 */
#include "engine/app/Clipboard.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Label.h"
#include "engine/ui/ScrollView.h"
#include "tests/support/TouchScreen.h"

#include <gtest/gtest.h>

namespace {
// Members are created in the order written, and later ones need earlier ones: Stretched puts both
// labels into viewport, so viewport must be declared before them, and well before viewport.
struct InputFieldTest : testing::Test {
    std::vector<std::string> raised; // outlives the field, which may raise events while it is destroyed
    TouchScreen screen;
    Canvas& canvas = Canvas::Create("Canvas", nullptr, 0);
    RectTransform& well = RectTransform::Create("Field", canvas.Rect());
    RectTransform& viewport = RectTransform::Create("TextArea", well);
    Label& label = Stretched("Text");
    Label& placeholder = Stretched("Placeholder");
    InputField& field = well.Object().Add<InputField>();

    InputFieldTest() {
        well.SetSizeDelta({400, 80}); // centred on a screen of 1600 x 900
        well.Object().Add<HitArea>();
        viewport.SetAnchors({0, 0}, {1, 1});
        viewport.SetOffsets({20, 10}, {-20, -10});
        field.SetParts(viewport, label, &placeholder);
        field.Changed.Add([this](const std::string& text) { raised.push_back("changed " + text); });
        field.Submitted.Add([this](const std::string& text) { raised.push_back("submitted " + text); });
        field.Selected.Add([this] { raised.push_back("selected"); });
        field.Deselected.Add([this] { raised.push_back("deselected"); });
    }
    Label& Stretched(std::string name) {
        RectTransform& rect = RectTransform::Create(std::move(name), viewport);
        rect.SetAnchors({0, 0}, {1, 1});
        return rect.Object().Add<Label>();
    }
    // The pixel where the caret appears in front of this byte of the shown text.
    Vec2 PlaceOf(int position) const {
        // The caret is relative to the label's corner, so the corner is added before ToScreen. The
        // position refers to the label's text, whose bytes differ from the field's when dots hide
        // a password.
        return label.Rect().ToScreen(label.Corner() + label.Layout().CaretAt(position) + Vec2(0, 5));
    }
    // Leaves an empty list behind, so each call returns what was raised since the one before.
    std::vector<std::string> Take() { return std::exchange(raised, {}); }
};
using Strings = std::vector<std::string>;
} // namespace

TEST_F(InputFieldTest, IsTappedTypedIntoAndSubmitted) {
    EXPECT_TRUE(placeholder.IsActive());
    screen.Press({800, 450});
    EXPECT_FALSE(field.IsFocused()); // no focus yet, because the finger might start to scroll
    screen.Lift();
    EXPECT_TRUE(Input::IsTyping());
    EXPECT_EQ(Input::TypingArea(), viewport.ScreenRect());
    screen.Type("jel");
    Input::FeedText("lx"); // a slow frame: two letters, a backspace, another letter
    Input::FeedKey(Key::Backspace, true);
    // The three feeds must be handled in the order they came: jel becomes jellx, then jell, then
    // jelly. Taking all letters first would end in jellx.
    Input::FeedText("y");
    screen.Frame();
    EXPECT_FALSE(placeholder.IsActive());
    screen.Strike(Key::Enter);
    // The focus ends before the text is submitted, so the exclamation mark typed below goes
    // nowhere.
    EXPECT_EQ(Take(), (Strings{"selected", "changed jel", "changed jellx", "changed jell", "changed jelly",
                               "deselected", "submitted jelly"}));
    EXPECT_FALSE(Input::IsTyping());
    screen.Type("!");
    EXPECT_EQ(field.Text(), "jelly");
}

TEST_F(InputFieldTest, FiltersAndLimitsWhatIsPasted) {
    field.CharacterLimit = 4;
    field.Filter = [](const std::string&, int, char32_t added) { return added == ' ' ? 0 : added; };
    Clipboard::SetText("a b\nc d e");
    field.Focus();
    screen.Strike(Key::V, {Key::LeftControl});
    // The filter drops the spaces and the field itself the line break, which leaves abcde, and the
    // limit cuts that to four. Applied before the filter, the limit would leave only ab.
    EXPECT_EQ(field.Text(), "abcd");
    screen.Strike(Key::Left, {Key::LeftShift});
    screen.Strike(Key::X, {Key::LeftCommand});
    EXPECT_EQ(field.Text(), "abc");
    EXPECT_EQ(Clipboard::Text(), "d");
    screen.Strike(Key::A, {Key::RightControl});
    // A letter that the filter rejects must not delete the selection. The z below passes and
    // replaces it.
    screen.Type(" ");
    EXPECT_EQ(field.Text(), "abc");
    screen.Type("z");
    EXPECT_EQ(field.Text(), "z");
}

TEST_F(InputFieldTest, APasswordIsHiddenAndCannotBeCopied) {
    field.SetPassword(true);
    field.SetText("şifre 1");
    EXPECT_EQ(label.Text(), "•••••••");
    Clipboard::SetText("before");
    field.Focus();
    screen.Strike(Key::C, {Key::LeftControl});
    screen.Strike(Key::X, {Key::LeftControl});
    EXPECT_EQ(Clipboard::Text(), "before");
    EXPECT_EQ(field.Text(), "şifre 1");
    // The caret must land between the right letters, although the dots have more bytes than the letters they hide.
    screen.Click(PlaceOf(2 * 3));
    EXPECT_EQ(field.Line().Caret(), 3);
}

TEST_F(InputFieldTest, TabSendsTheFollowingLettersToTheNextField) {
    RectTransform& other = RectTransform::Create("Password", canvas.Rect());
    RectTransform& area = RectTransform::Create("TextArea", other);
    InputField& password = other.Object().Add<InputField>();
    password.SetParts(area, RectTransform::Create("Text", area).Object().Add<Label>());
    field.Focus();
    Input::FeedText("deniz"); // everything arrives in one slow frame
    Input::FeedKey(Key::Tab, true);
    Input::FeedText("jelly4321");
    screen.Frame();
    EXPECT_EQ(field.Text(), "deniz");
    EXPECT_EQ(password.Text(), "jelly4321");
    EXPECT_TRUE(password.IsFocused());
    // So far the key was only fed as pressed. It is released here before it is struck again.
    Input::FeedKey(Key::Tab, false);
    screen.Strike(Key::Tab, {Key::LeftShift});
    EXPECT_TRUE(field.IsFocused());
    screen.Strike(Key::Tab, {Key::LeftShift});
    EXPECT_TRUE(password.IsFocused()) << "around the corner";
}

TEST_F(InputFieldTest, EscapeRestoresTheOldText) {
    field.SetText("old");
    Take();
    field.Focus();
    // Focusing has selected the whole text, so the new letters replace the old ones instead of
    // joining them.
    screen.Type("new");
    screen.Strike(Key::Escape);
    EXPECT_EQ(Take(), (Strings{"selected", "changed new", "changed old", "deselected"}));
}

TEST_F(InputFieldTest, TheMouseSelectsText) {
    // Lets the press place the caret instead of selecting the whole text.
    field.SelectsAll = false;
    field.SetText("round jelly");
    Input::FeedMouse(PlaceOf(1));
    Input::FeedMouse(MouseButton::Left, true);
    screen.Frame();
    EXPECT_EQ(field.Line().Caret(), 1);
    Input::FeedMouse(PlaceOf(4));
    screen.Frame();
    EXPECT_EQ(field.Line().Selected(), "oun");
    Input::FeedMouse(MouseButton::Left, false);
    // Keeps the press of the drag apart from the double click that follows.
    screen.Frame(60);
    screen.Click(PlaceOf(8));
    screen.Click(PlaceOf(8));
    EXPECT_EQ(field.Line().Selected(), "jelly");
    screen.Click({100, 100}); // a click outside of the field
    EXPECT_FALSE(field.IsFocused());
}

TEST_F(InputFieldTest, AnUnfinishedWordIsShownAndKeptWhenTheFieldIsLeft) {
    field.SetText("ab");
    field.Focus();
    // The focus has selected both letters. Left drops the selection and goes to the start, and
    // Right then puts the caret between a and b.
    screen.Strike(Key::Left);
    screen.Strike(Key::Right);
    Input::FeedComposing("に");
    Input::FeedKey(Key::Backspace, true); // this key belongs to the input method, not to the field
    screen.Frame();
    EXPECT_EQ(label.Text(), "aにb");
    EXPECT_EQ(field.Text(), "ab");
    Input::FeedComposing("");
    Input::FeedText("日");
    screen.Frame();
    EXPECT_EQ(field.Text(), "a日b");
    Input::FeedComposing("本");
    screen.Frame();
    screen.Tap({100, 100});
    EXPECT_EQ(field.Text(), "a日本b");
}

TEST_F(InputFieldTest, ALongTextMovesWithItsCaret) {
    field.SetText("a line that is far too long for the little field in which it was written");
    const auto isSeen = [this](int position) {
        const float place = PlaceOf(position).x;
        return place >= viewport.ScreenRect().X - 0.1f && place <= viewport.ScreenRect().XMax() + 0.1f;
    };
    const int size = static_cast<int>(field.Text().size());
    EXPECT_TRUE(isSeen(0));
    field.Focus();
    screen.Strike(Key::End);
    EXPECT_TRUE(isSeen(size));
    EXPECT_FALSE(isSeen(0));
    const float before = PlaceOf(size).x;
    screen.Strike(Key::Left); // the caret is still visible, so the text does not scroll
    EXPECT_FLOAT_EQ(PlaceOf(size).x, before);
    screen.Strike(Key::Home);
    EXPECT_TRUE(isSeen(0));
    // Scrolls away from the start again, so that leaving the field has something to undo.
    screen.Strike(Key::End);
    field.Unfocus();
    EXPECT_TRUE(isSeen(0));
}

TEST_F(InputFieldTest, ArrowsFollowTheWritingDirection) {
    field.SetText("שלום");
    field.Focus();
    screen.Strike(Key::Home);
    // Each of these letters takes 2 bytes, so one step forward puts the caret at 2.
    screen.Strike(Key::Left); // in Hebrew, this moves forward
    EXPECT_EQ(field.Line().Caret(), 2);
    screen.Strike(Key::Right);
    EXPECT_EQ(field.Line().Caret(), 0);
}

TEST_F(InputFieldTest, MayBeDestroyedByItsOwnEvents) {
    // Once Enter is struck, the fixture's references to well, field and label must no longer be
    // used. The checks rely on the recorded events and static functions alone.
    field.Submitted.Add([this](const std::string&) { well.Object().Destroy(); });
    field.Focus();
    screen.Type("bye");
    screen.Strike(Key::Enter);
    screen.Frame();
    EXPECT_EQ(Take().back(), "submitted bye");
    EXPECT_EQ(Pointers::Selected(), nullptr);
    EXPECT_FALSE(Input::IsTyping());
}

TEST_F(InputFieldTest, AFingerScrollsThePageAroundAField) {
    RectTransform& page = RectTransform::Create("Page", canvas.Rect());
    page.SetSizeDelta({400, 400});
    RectTransform& content = RectTransform::Create("Content", page);
    content.SetSizeDelta({400, 1000});
    page.Object().Add<ScrollView>().SetParts(content, page);
    well.Object().SetParent(&content.Object());
    screen.Press({800, 450});
    screen.Drag({800, 550}, 3);
    // The content can scroll by 1000 - 400 = 600 units. The check asks for only half of the 100
    // pixels that the finger moved.
    EXPECT_GT(content.Position().y, 50);
    screen.Lift();
    EXPECT_FALSE(field.IsFocused());
}

TEST_F(InputFieldTest, GivesUpTheKeyboardWhenItIsSwitchedOff) {
    field.Focus();
    field.SetEnabled(false);
    EXPECT_FALSE(Input::IsTyping());
    field.SetEnabled(true);
    field.Focus();
    canvas.Object().SetActive(false);
    EXPECT_FALSE(Input::IsTyping());
    // Disabling the field and deactivating its canvas must each end the focus with exactly one
    // event.
    EXPECT_EQ(Take(), (Strings{"selected", "deselected", "selected", "deselected"}));
}

TEST_F(InputFieldTest, MarkupIsShownAsPlainText) {
    field.SetText("<b>bold</b>");
    // Read as markup, the shown text would lose its tags, and its bytes would no longer match
    // those of the field.
    EXPECT_EQ(label.Layout().Shown(), "<b>bold</b>");
}
