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

// A text field of one line, for hardware and on-screen keyboards. Its object must receive touches. The label lies in
// the viewport, which should clip it: long texts scroll to keep the caret visible. Markup tags are shown as typed. Tab
// moves on to the next field beside it.
class InputField final : public Component,
                         public PressHandler,
                         public ClickHandler,
                         public DragHandler,
                         public FocusHandler {
public:
    // The placeholder is shown while the field is empty.
    void SetParts(RectTransform& viewportRect, Label& textLabel, Label* placeholderLabel = nullptr);

    const std::string& Text() const { return line.Text(); }
    void SetText(std::string_view text);            // replaces the text; raises Changed if it differs
    const EditedText& Line() const { return line; } // the text with caret and selection
    void Select(int from, int to);

    int CharacterLimit = 0;    // most characters as readers see them; 0: no limit
    EditedText::Filter Filter; // filter for typed and pasted characters
    bool SelectsAll = true;    // true: the whole text is selected when the field gets the keyboard
    bool IsPassword() const { return password; }
    void SetPassword(bool on); // for passwords: shows dots, and disables copying

    Color CaretColor = Color::Black;
    float CaretWidth = 2;      // width of the caret in layout units
    float CaretBlinks = 0.85f; // how often the caret blinks per second; 0: it stays visible
    Color SelectionColor{0.65f, 0.8f, 1.0f, 0.75f};

    void Focus();
    void Unfocus();
    bool IsFocused() const { return focused; }

    Event<const std::string&> Changed;
    Event<const std::string&> Submitted; // raised by Enter or the done key, after the field lost the keyboard
    Event<> Selected, Deselected;        // raised when the field gets the keyboard, and when it loses the keyboard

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
    InputField& GoToNext(bool backward); // gives the keyboard to the next field; returns itself when there is no other
    void Edited(const std::string& before);
    void Show();
    void ShowMarks();
    float ScrollTo(float caret);
    bool CaretShows() const;
    // Converts a position in the text to one in the displayed text, which may have dots and an unfinished word.
    int Shown(int position) const;
    int PositionAt(Vec2 pixel) const;

    EditedText line;
    std::string unfinished; // text that an input method is still composing, at the caret
    std::string restored;   // the text that Escape restores
    bool password = false, focused = false;
    std::int64_t keysTaken = -1; // frame whose keys another field has already handled for this one
    bool rightToLeft = false;    // direction of text that has none of its own
    bool shownCaret = false;
    float shownWidth = 0;
    float scroll = 0; // layout units that the label is moved by
    double blinkStart = 0, lastPress = -1;
    Vec2 lastPlace{0.0f};

    Ref<RectTransform> viewport;
    Ref<Label> label, placeholder;
    Ref<FieldMarks> marks;
};
