#pragma once

#include "engine/base/Color.h"
#include "engine/base/Event.h"
#include "engine/scene/Component.h"
#include "engine/text/EditedText.h"
#include "engine/ui/Pointer.h"

#include <cstdint>
#include <string>

class FieldMarks;
class Label;
class RectTransform;
struct KeyStroke;

// A single line that is typed into, with the keys or with the screen's own keyboard. It sits on an object
// that catches pointers. The label lies in the viewport, which should clip it: a text that is too long
// moves so that the caret stays in sight. Markup is shown as it was typed. Tab leads to the next field beside it.
class InputField final : public Component,
                         public PressHandler,
                         public ClickHandler,
                         public DragHandler,
                         public FocusHandler {
public:
    // The placeholder shows while there is no text.
    void SetParts(RectTransform& viewportRect, Label& textLabel, Label* placeholderLabel = nullptr);

    const std::string& Text() const { return line.Text(); }
    void SetText(std::string_view text);            // raises Changed when it differs
    const EditedText& Line() const { return line; } // with caret and selection
    void Select(int from, int to);

    int CharacterLimit = 0;    // as people count characters; 0: none
    EditedText::Filter Filter; // for what is typed or pasted
    bool SelectsAll = true;    // when it gets the keyboard
    bool IsPassword() const { return password; }
    void SetPassword(bool on); // shows dots and can't be copied from

    Color CaretColor = Color::Black;
    float CaretWidth = 2;      // units
    float CaretBlinks = 0.85f; // per second; 0: it stays
    Color SelectionColor{0.65f, 0.8f, 1.0f, 0.75f};

    void Focus();
    void Unfocus();
    bool IsFocused() const { return focused; }

    Event<const std::string&> Changed;
    Event<const std::string&> Submitted; // Enter, or the done key; it has given up the keyboard by then
    Event<> Selected, Deselected;        // got the keyboard, lost it

    void Update() override;
    void Disabled() override;
    void PointerPressed(const PointerEvent& event) override;
    void PointerClicked(const PointerEvent& event) override;
    bool WantsDrag() const override;
    void DragBegan(const PointerEvent& event) override;
    void Dragged(const PointerEvent& event) override;
    void FocusGained() override;
    void FocusLost() override;

private:
    void Insert(std::string_view text);
    void Strike(const KeyStroke& stroke);
    InputField& GoToNext(bool backward); // itself where it is the only one
    void Edited(const std::string& before);
    void Show();
    void ShowMarks();
    float ScrollTo(float caret);
    bool CaretShows() const;
    int Shown(int position) const; // where a place in the text is in the shown one
    int PositionAt(Vec2 pixel) const;

    EditedText line;
    std::string unfinished; // of an input method, at the caret
    std::string restored;   // what Escape brings back
    bool password = false, focused = false;
    std::int64_t keysTaken = -1; // the frame whose keys another field has taken for this one
    bool rightToLeft = false;    // what has no direction of its own
    bool shownCaret = false;
    float shownWidth = 0;
    float scroll = 0; // units that the label is moved by
    double blinkStart = 0, lastPress = -1;
    Vec2 lastPlace{0.0f};

    Ref<RectTransform> viewport;
    Ref<Label> label, placeholder;
    Ref<FieldMarks> marks;
};
