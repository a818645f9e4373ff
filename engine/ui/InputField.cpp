#include "engine/ui/InputField.h"

#include "engine/app/Clipboard.h"
#include "engine/base/Clock.h"
#include "engine/ui/CanvasPainter.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Label.h"

#include <algorithm>
#include <cmath>

namespace {
constexpr std::string_view Dot = "\u2022"; // shown in place of each character of a password
constexpr float DoublePress = 0.4f;        // most seconds between two presses that select a word
constexpr float DoubleWay = 20.0f;         // most pixels between two presses that select a word
constexpr float UnderlineWidth = 2.5f;     // thickness of the underline in layout units
// Distance of the underline below the baseline, as a fraction of the font size.
constexpr float UnderlineDrop = 0.14f;

std::string Dots(std::string_view text) {
    std::string dots;
    for (int count = EditedText::CountCharacters(text); count > 0; --count) dots += Dot;
    return dots;
}
} // namespace

// Draws selection, caret and underline, in the label's layout units from its lower left corner.
class FieldMarks final : public Graphic {
public:
    struct Mark {
        ::Rect Area;
        Color Tint;
        bool operator==(const Mark&) const = default;
    };

    Vec2 Inset{0.0f}; // padding of the label

    void Show(std::vector<Mark>& wanted) {
        if (wanted == marks) return;
        marks.swap(wanted);
        Changed();
    }
    void Draw(CanvasPainter& painter) override {
        const Vec2 corner = Rect().LocalRect().Min() + Inset;
        painter.Use(nullptr, nullptr);
        for (const Mark& mark : marks) {
            const Vec2 low = corner + mark.Area.Min(), high = corner + mark.Area.Max();
            const Color32 tint = painter.Shade(mark.Tint);
            const CanvasPainter::Corner corners[] = {
                {low, {}, tint}, {{high.x, low.y}, {}, tint}, {high, {}, tint}, {{low.x, high.y}, {}, tint}};
            painter.Shape(corners);
        }
    }

private:
    std::vector<Mark> marks;
};

void InputField::SetParts(RectTransform& viewportRect, Label& textLabel, Label* placeholderLabel) {
    viewport = viewportRect;
    label = textLabel;
    placeholder = placeholderLabel;
    if (marks) marks->Object().Destroy();
    RectTransform& below = RectTransform::Create("Caret", viewportRect);
    below.Object().MoveToBack();
    marks = below.Object().Add<FieldMarks>();
    scroll = 0;
    rightToLeft = textLabel.Style().RightToLeft;
    textLabel.Restyle([](TextStyle& style) { style.Wrap = false; });
    Show();
}

// Text and selection

void InputField::SetText(std::string_view text) {
    const std::string before = Text();
    line.SetText(text, CharacterLimit);
    Edited(before);
}

void InputField::Select(int from, int to) {
    line.Select(from, to);
    Show();
}

void InputField::SetPassword(bool on) {
    password = on;
    Show();
}

void InputField::Edited(const std::string& before) {
    Show();
    if (Text() != before) Changed(Text());
}

void InputField::Insert(std::string_view text) {
    if (text.empty()) return;
    const std::string before = Text();
    line.Insert(text, CharacterLimit, Filter);
    Edited(before);
}

// Keyboard input

void InputField::Focus() { Pointers::Select(Object()); }

void InputField::Unfocus() {
    if (Pointers::Selected() == &Object()) Pointers::Select(nullptr);
}

void InputField::Disabled() {
    Unfocus();
    FocusLost(); // disabling only this component does not report a loss of focus
}

void InputField::FocusGained() {
    focused = true;
    restored = Text();
    if (SelectsAll) line.SelectAll();
    Input::StartTyping(viewport ? viewport->ScreenRect() : Rect());
    Show();
    Selected();
}

void InputField::FocusLost() {
    if (!focused) return;
    // On-screen keyboards may keep the last word as unfinished. To the player it is part of the text, so insert it.
    Insert(std::exchange(unfinished, {}));
    focused = false;
    Input::StopTyping();
    line.Place(line.Caret());
    Show();
    Deselected();
}

void InputField::Update() {
    if (!focused || keysTaken == Clock::Frame()) return;
    if (!Input::IsTyping()) return Unfocus(); // the device closed its on-screen keyboard
    if (viewport)
        if (const Rect area = viewport->ScreenRect(); area != Input::TypingArea()) Input::StartTyping(area);

    // While a word is being composed, the keys belong to the input method.
    const bool composes = !unfinished.empty() || !Input::Composing().empty();
    if (unfinished != Input::Composing()) {
        if (line.HasSelection()) Strike({Key::Delete});
        unfinished = Input::Composing();
        Show();
    }
    const std::string& typed = Input::Typed();
    InputField* writer = this; // the next field after a Tab: in a slow frame, keys typed after the Tab belong to it
    std::size_t taken = 0;
    for (const KeyStroke& stroke : Input::Strokes()) {
        if (!writer->focused) break;
        const auto before = static_cast<std::size_t>(stroke.TypedBefore);
        writer->Insert(std::string_view(typed).substr(taken, before - taken));
        taken = before;
        if (!writer->focused || composes) continue;
        if (stroke.What == Key::Tab)
            writer = &writer->GoToNext(stroke.Shift);
        else
            writer->Strike(stroke);
    }
    if (writer->focused) writer->Insert(std::string_view(typed).substr(taken));
    if (focused && (CaretShows() != shownCaret || viewport->Size().x != shownWidth)) ShowMarks();
}

InputField& InputField::GoToNext(bool backward) {
    std::vector<InputField*> fields;
    if (const SceneObject* parent = Object().Parent()) parent->Collect(fields);
    const auto own = std::find(fields.begin(), fields.end(), this);
    if (own == fields.end()) return *this;
    const auto count = fields.size(), place = static_cast<std::size_t>(own - fields.begin());
    InputField& next = *fields[(place + (backward ? count - 1 : 1)) % count];
    next.keysTaken = Clock::Frame();
    next.Focus();
    return next;
}

void InputField::Strike(const KeyStroke& stroke) {
    using Step = EditedText::Step;
    const std::string before = Text();
    // Control with Alt is AltGr, which types characters.
    const bool command = (stroke.Control || stroke.Command) && !stroke.Alt;
    // In passwords, don't stop at words: that would reveal where they begin.
    const Step step = !stroke.Control && !stroke.Alt && !stroke.Command ? Step::Character
                      : stroke.Command || password                      ? Step::Line
                                                                        : Step::Word;
    const auto go = [&](bool forward) {
        if (line.HasSelection() && !stroke.Shift && step == Step::Character)
            line.Place(forward ? line.End() : line.First());
        else
            line.Place(forward ? line.After(line.Caret(), step) : line.Before(line.Caret(), step), stroke.Shift);
    };
    switch (stroke.What) {
    case Key::Left:
        go(label && label->Style().RightToLeft);
        break;
    case Key::Right:
        go(!label || !label->Style().RightToLeft);
        break;
    case Key::Home:
    case Key::Up:
        line.Place(0, stroke.Shift);
        break;
    case Key::End:
    case Key::Down:
        line.Place(static_cast<int>(Text().size()), stroke.Shift);
        break;
    case Key::Backspace:
        line.Erase(line.Before(line.Caret(), step));
        break;
    case Key::Delete:
        line.Erase(line.After(line.Caret(), step));
        break;
    case Key::A:
        if (command) line.SelectAll();
        break;
    case Key::C:
    case Key::X:
        if (!command || !line.HasSelection() || password) break;
        Clipboard::SetText(line.Selected());
        if (stroke.What == Key::X) line.Erase(line.Caret());
        break;
    case Key::V:
        if (command) line.Insert(Clipboard::Text(), CharacterLimit, Filter);
        break;
    case Key::Enter:
    case Key::KeypadEnter:
        Unfocus();
        return Submitted(Text());
    case Key::Escape:
        line.SetText(restored);
        Edited(before);
        return Unfocus();
    default:
        return;
    }
    blinkStart = Clock::UnscaledTime();
    Edited(before);
}

// Touches and mouse

int InputField::PositionAt(Vec2 pixel) const {
    if (!label) return 0;
    const int shown = label->Layout().PositionAt(label->Rect().FromScreen(pixel) - label->Corner());
    int position = 0;
    while (position < static_cast<int>(Text().size()) && Shown(position) < shown)
        position = line.After(position, EditedText::Step::Character);
    return position;
}

void InputField::PointerPressed(const PointerEvent& event) {
    if (!event.IsPrimary()) return;
    const bool twice =
        Clock::UnscaledTime() - lastPress < DoublePress && glm::distance(event.Position, lastPlace) < DoubleWay;
    lastPress = twice ? -1 : Clock::UnscaledTime();
    lastPlace = event.Position;
    // With a finger, the field gets the keyboard only when the finger lifts without having scrolled.
    if (!focused) {
        if (event.Id < 0) Focus();
        if (SelectsAll || !focused) return;
    }
    if (twice)
        line.SelectWord(PositionAt(event.Position));
    else
        line.Place(PositionAt(event.Position));
    blinkStart = Clock::UnscaledTime();
    Show();
}

void InputField::PointerClicked(const PointerEvent& event) {
    if (event.IsPrimary()) Focus();
}

// The mouse selects text at once. A finger on a field without the keyboard scrolls the page around it instead.
bool InputField::WantsDrag() const { return focused || Input::Touches().empty(); }

void InputField::DragBegan(const PointerEvent& event) {
    if (focused && event.IsPrimary()) line.Place(PositionAt(event.PressPosition));
}

void InputField::Dragged(const PointerEvent& event) {
    if (!focused || !event.IsPrimary()) return;
    line.Place(PositionAt(event.Position), true);
    Show();
}

// Appearance

int InputField::Shown(int position) const {
    const std::string_view before = std::string_view(Text()).substr(0, static_cast<std::size_t>(position));
    const int shown = password ? EditedText::CountCharacters(before) * static_cast<int>(Dot.size()) : position;
    return position <= line.Caret() ? shown
                                    : shown + static_cast<int>((password ? Dots(unfinished) : unfinished).size());
}

void InputField::Show() {
    if (!label || !viewport) return;
    std::string shown = Text();
    shown.insert(static_cast<std::size_t>(line.Caret()), unfinished);
    TextStyle style = label->Style();
    EditedText read;
    read.SetText(shown);
    style.Markup = false;
    style.RightToLeft = !password && read.IsRightToLeft(rightToLeft);
    label->SetStyle(style);
    if (placeholder) placeholder->SetEnabled(shown.empty());
    label->SetText(password ? Dots(shown) : std::move(shown));
    ShowMarks();
}

bool InputField::CaretShows() const {
    if (!focused || line.HasSelection()) return false;
    return CaretBlinks <= 0 || std::fmod((Clock::UnscaledTime() - blinkStart) * CaretBlinks, 1.0) < 0.5;
}

void InputField::ShowMarks() {
    if (!label || !viewport || !marks) return;
    const TextLayout& layout = label->Layout();
    const int from = Shown(line.Caret());
    const int to = from + static_cast<int>((password ? Dots(unfinished) : unfinished).size());
    const float caret = layout.CaretAt(to).x;
    const float edge = ScrollTo(caret);

    RectTransform& rect = marks->Rect();
    rect.SetAnchors(label->Rect().AnchorMin(), label->Rect().AnchorMax());
    rect.SetPivot(label->Rect().Pivot());
    rect.SetSizeDelta(label->Rect().SizeDelta());
    rect.SetPosition(label->Rect().Position());

    marks->Inset = label->Corner() - label->Rect().LocalRect().Min();

    static std::vector<FieldMarks::Mark> wanted; // static to reuse its memory, because the caret blinks often
    wanted.clear();
    if (focused && line.HasSelection())
        for (const Rect& area : layout.Selection(Shown(line.First()), Shown(line.End())))
            wanted.push_back({area, SelectionColor});
    shownCaret = CaretShows();
    if (!layout.Lines().empty()) {
        const LaidLine& row = layout.Lines().front();
        const float foot = row.Baseline - UnderlineDrop * layout.Size();
        if (from < to)
            for (const Rect& area : layout.Selection(from, to))
                wanted.push_back({{area.X, foot, area.Width, UnderlineWidth}, label->Tint()});
        const float left = std::max(caret - CaretWidth / 2, edge);
        if (shownCaret) wanted.push_back({{left, row.Bottom, CaretWidth, row.Top - row.Bottom}, CaretColor});
    }
    marks->Show(wanted);
}

// Moves the label no further than needed to show the caret, and leaves no gap at either end. Returns the left end of
// the visible part, in the label's layout units.
float InputField::ScrollTo(float caret) {
    RectTransform& rect = label->Rect();
    const Rect text = label->Layout().TextBounds();
    const float width = viewport->Size().x;
    shownWidth = width;
    const float corner = rect.AnchorMin().x * width + rect.OffsetMin().x + label->Margins().x - scroll;
    const float start = corner + text.X, end = corner + text.XMax() + CaretWidth;
    float wanted = 0;
    if (end - start > width) {
        wanted = label->Style().RightToLeft ? width - end : -start;
        if (focused)
            wanted = Clamp(Clamp(scroll, width - end, -start), -corner - caret, width - CaretWidth - corner - caret);
    }
    if (std::abs(wanted - scroll) > 0.01f) {
        rect.SetPosition(rect.Position() + Vec2(wanted - scroll, 0));
        scroll = wanted;
    }
    return -corner - scroll;
}
