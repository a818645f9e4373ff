/*
 * Gathers the player's touches, mouse and keys behind one set of questions. Poll rebuilds the
 * pointer list and must run each frame before Pointers is read; the key functions ask the input
 * system directly and don't depend on it. Pointers returns the list itself, so its contents change
 * with the next Poll.
 */
#include "game/core/InputBridge.h"

#include "engine/base/Statics.h"
#include "engine/input/Input.h"

namespace {
constexpr std::size_t Fingers = 8; // memory for this many pointers is allocated at once

std::vector<PointerSample> pointers;
const Statics::Entry reset{&InputBridge::ResetStatics};

float Axis(Key lowLetter, Key lowArrow, Key highLetter, Key highArrow) {
    const auto either = [](Key letter, Key arrow) {
        return Input::IsHeld(letter) || Input::IsHeld(arrow) ? 1.0f : 0.0f;
    };
    // A letter and its arrow count once, and both ends together give 1 - 1 = 0. Each axis stands
    // alone, so a diagonal such as (1, 1) is longer than 1.
    return either(highLetter, highArrow) - either(lowLetter, lowArrow);
}

void PollMouse() {
    const MouseButtonState left = Input::Mouse(MouseButton::Left);
    const auto add = [&left](Vec2 position, bool down, bool pressed, bool released) {
        pointers.push_back({InputBridge::MouseId, position, left.PressPosition, down, pressed, released});
    };
    if (left.Held && left.Released) { // in a slow frame, one press may end and the next one begin
        // The release goes in first, so that a reader going through the list ends the old press
        // before it starts the new one under the same id.
        add(left.ReleasePosition, false, false, true);
        add(Input::MousePosition(), true, true, false);
    } else if (left.Held || left.Released) {
        add(left.Held ? Input::MousePosition() : left.ReleasePosition, left.Held, left.Pressed, left.Released);
    }
}
} // namespace

void InputBridge::Poll() {
    pointers.clear();
    pointers.reserve(Fingers);
    for (const Touch& touch : Input::Touches())
        pointers.push_back({touch.Id, touch.Position, touch.Start, touch.Held, touch.Pressed, touch.Released});
    // A single touch is enough to leave the mouse out.
    if (pointers.empty()) PollMouse();
}

const std::vector<PointerSample>& InputBridge::Pointers() { return pointers; }

Vec2 InputBridge::KeyboardMove() {
    return {Axis(Key::A, Key::Left, Key::D, Key::Right), Axis(Key::S, Key::Down, Key::W, Key::Up)};
}
bool InputBridge::DashPressed() { return Input::WasPressed(Key::Space); }
bool InputBridge::AbilityPressed() { return Input::WasPressed(Key::E) || Input::WasPressed(Key::Q); }
bool InputBridge::ThinHeld() {
    return Input::IsHeld(Key::LeftShift) || Input::IsHeld(Key::RightShift) || Input::Mouse(MouseButton::Right).Held;
}
bool InputBridge::RestartPressed() { return Input::WasPressed(Key::R); }
bool InputBridge::ConfirmPressed() { return Input::WasPressed(Key::Enter) || Input::WasPressed(Key::KeypadEnter); }
bool InputBridge::GalleryPressed() { return Input::WasPressed(Key::F1); }
bool InputBridge::QuitPressed() { return Input::WasPressed(Key::Escape); }

void InputBridge::ResetStatics() { pointers.clear(); }
