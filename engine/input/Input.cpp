/*
 * Collects input events into one shared state, which the rest of the program reads as the input of
 * the current frame. Feed functions change that state as events come in, and the query functions
 * read it back. EndFrame then drops what belongs to one frame, such as presses, strokes and typed
 * text, while held keys, the mouse position and a word being composed carry over. Events must
 * therefore be fed before the frame's readers run, and EndFrame must come after them.
 */
#include "engine/input/Input.h"

#include "engine/base/Statics.h"

#include <algorithm>
#include <array>

namespace {
constexpr Vec2 NoMouse{-1e6f, -1e6f};

// Sets a flag only when the state really changes, so a repeated report of a held button makes no
// second press. Pressed and Released can both be true after a quick click.
template <class Button> void Change(Button& button, bool held) {
    if (held == button.Held) return;
    button.Held = held;
    (held ? button.Pressed : button.Released) = true;
}

struct State {
    std::vector<Touch> Touches;
    std::vector<KeyStroke> Strokes;
    std::array<MouseButtonState, 3> Buttons;
    std::array<ButtonState, static_cast<std::size_t>(Key::Count)> Keys;
    std::string Typed, Composing;
    Vec2 Mouse = NoMouse, Wheel{0.0f};
    Rect TypingArea;
    bool Typing = false, Interrupted = false;

    State() { // reserves memory for a busy frame, so that no frame allocates
        Touches.reserve(16);
        Strokes.reserve(16);
        Typed.reserve(64);
        Composing.reserve(64);
    }
} state;

const Statics::Entry reset{&Input::ResetStatics};

// There is no range check, so the key must be below Key::Count.
ButtonState& Of(Key key) { return state.Keys[static_cast<std::size_t>(key)]; }
bool EitherHeld(Key left, Key right) { return Of(left).Held || Of(right).Held; }
} // namespace

// The list itself is returned, so later feeding or EndFrame changes what the caller holds.
const std::vector<Touch>& Input::Touches() { return state.Touches; }
Vec2 Input::MousePosition() { return state.Mouse; }
MouseButtonState Input::Mouse(MouseButton button) { return state.Buttons[static_cast<std::size_t>(button)]; }
Vec2 Input::Wheel() { return state.Wheel; }
ButtonState Input::KeyState(Key key) { return Of(key); }
const std::vector<KeyStroke>& Input::Strokes() { return state.Strokes; }
const std::string& Input::Typed() { return state.Typed; }
const std::string& Input::Composing() { return state.Composing; }
bool Input::Interrupted() { return state.Interrupted; }

bool Input::Repeats(Key key) {
    return std::any_of(state.Strokes.begin(), state.Strokes.end(),
                       [key](const auto& stroke) { return stroke.What == key; });
}

void Input::StartTyping(Rect area) {
    state.Typing = true;
    state.TypingArea = area;
}
// EndFrame keeps the composed word, so it has to be cleared here.
void Input::StopTyping() {
    state.Typing = false;
    state.Composing.clear();
}
bool Input::IsTyping() { return state.Typing; }
Rect Input::TypingArea() { return state.TypingArea; }

void Input::FeedTouch(int id, Vec2 position, bool held) {
    // A finger that lifts and returns within one frame makes two touches with the same id.
    const auto known = std::find_if(state.Touches.begin(), state.Touches.end(),
                                    [id](const Touch& touch) { return touch.Id == id && touch.Held; });
    if (known != state.Touches.end()) {
        known->Position = position;
        Change(*known, held);
    } else if (held) {
        // A lift reported for an unknown finger adds nothing.
        state.Touches.push_back({id, position, position, true, true, false});
    }
}

void Input::FeedMouse(Vec2 position) { state.Mouse = position; }

void Input::FeedMouse(MouseButton button, bool held) {
    MouseButtonState& fed = state.Buttons[static_cast<std::size_t>(button)];
    // Must run before Change, which makes both sides equal. The position is the last one fed, so a
    // move has to be fed before its click.
    if (held != fed.Held) (held ? fed.PressPosition : fed.ReleasePosition) = state.Mouse;
    Change(fed, held);
}

void Input::FeedWheel(Vec2 notches) { state.Wheel += notches; }

void Input::FeedKey(Key key, bool held, bool repeat) {
    if (key <= Key::None || key >= Key::Count) return;
    // Read before Change overwrites Held.
    const bool pressed = held && !Of(key).Held;
    Change(Of(key), held);
    if (!pressed && !(held && repeat)) return;
    // If "ab" was typed before Left, TypedBefore is 2. Modifiers are read after Change, so the
    // stroke of a Shift key itself has Shift set.
    state.Strokes.push_back({key, static_cast<int>(state.Typed.size()), EitherHeld(Key::LeftShift, Key::RightShift),
                             EitherHeld(Key::LeftControl, Key::RightControl), EitherHeld(Key::LeftAlt, Key::RightAlt),
                             EitherHeld(Key::LeftCommand, Key::RightCommand)});
}

void Input::FeedText(std::string_view text) { state.Typed += text; }
void Input::FeedComposing(std::string_view text) { state.Composing = text; }

void Input::EndFrame() {
    const auto calm = [](auto& button) { button.Pressed = button.Released = false; };
    // Lifted fingers go only now, so that readers could see Released for one frame.
    std::erase_if(state.Touches, [](const Touch& touch) { return !touch.Held; });
    std::for_each(state.Touches.begin(), state.Touches.end(), calm);
    std::for_each(state.Buttons.begin(), state.Buttons.end(), calm);
    std::for_each(state.Keys.begin(), state.Keys.end(), calm);
    state.Strokes.clear();
    state.Typed.clear();
    state.Wheel = Vec2(0.0f);
    state.Interrupted = false;
}

void Input::ReleaseAll() {
    for (Touch& touch : state.Touches) Change(touch, false);
    // Goes through FeedMouse so that ReleasePosition is recorded too.
    for (const MouseButton button : {MouseButton::Left, MouseButton::Right, MouseButton::Middle})
        FeedMouse(button, false);
    for (ButtonState& key : state.Keys) Change(key, false);
    state.Composing.clear();
    state.Interrupted = true;
}

void Input::ResetStatics() { state = State(); }
