#pragma once

#include "engine/base/Math.h"

#include <string>
#include <string_view>
#include <vector>

// Keys the game asks for, by what stands on them.
// clang-format off
enum class Key {
    None, A, B, C, D, E, F, G, H, I, J, K, L, M, N, O, P, Q, R, S, T, U, V, W, X, Y, Z,
    Digit0, Digit1, Digit2, Digit3, Digit4, Digit5, Digit6, Digit7, Digit8, Digit9,
    Left, Right, Up, Down, Space, Enter, KeypadEnter, Escape, Tab, Backspace, Delete, Home, End,
    LeftShift, RightShift, LeftControl, RightControl, LeftAlt, RightAlt, LeftCommand, RightCommand,
    F1, F2, F3, F4, F5, F6, F7, F8, F9, F10, F11, F12,
    Count
};
// clang-format on

enum class MouseButton { Left, Right, Middle };

// A finger on the screen. It stays in the list for the frame in which it is lifted.
struct Touch {
    int Id = 0;
    Vec2 Position{0.0f}; // pixels from the lower left corner
    Vec2 Start{0.0f};    // where it went down
    bool Held = false, Pressed = false, Released = false;
};

struct ButtonState {
    bool Held = false, Pressed = false, Released = false;
};

// Also tells where it went down and up last: the mouse may travel far within a slow frame.
struct MouseButtonState : ButtonState {
    Vec2 PressPosition{0.0f}, ReleasePosition{0.0f};
};

// A key that went down or repeats, for text fields: they need the order of keys and letters.
struct KeyStroke {
    Key What = Key::None;
    int TypedBefore = 0; // bytes of Typed() that came before it
    bool Shift = false, Control = false, Alt = false, Command = false;
};

// What happened since the last frame. The window layer feeds it, and so does a test.
namespace Input {
const std::vector<Touch>& Touches();

Vec2 MousePosition(); // left of the screen until a mouse was seen
MouseButtonState Mouse(MouseButton button);
Vec2 Wheel(); // notches this frame, up and right positive

ButtonState KeyState(Key key);
inline bool IsHeld(Key key) { return KeyState(key).Held; }
inline bool WasPressed(Key key) { return KeyState(key).Pressed; }
// Pressed now, or repeating because it is held: for text fields.
bool Repeats(Key key);
const std::vector<KeyStroke>& Strokes();
// Text typed this frame, UTF-8, and the unfinished word of an input method.
const std::string& Typed();
const std::string& Composing();

// An input field asks for the on-screen keyboard; the area is where the text stands, in pixels.
void StartTyping(Rect area);
void StopTyping();
bool IsTyping();
Rect TypingArea();

// Feeding. A press and a release in one frame both count.
void FeedTouch(int id, Vec2 position, bool held);
void FeedMouse(Vec2 position);
void FeedMouse(MouseButton button, bool held);
void FeedWheel(Vec2 notches);
void FeedKey(Key key, bool held, bool repeat = false);
void FeedText(std::string_view text);
void FeedComposing(std::string_view text);

// Forgets what lasted one frame. The frame loop calls it when the frame is over.
void EndFrame();
// Lifts everything: the window lost the focus.
void ReleaseAll();
// That happened this frame: what was lifted is no click.
bool Interrupted();
void ResetStatics();
} // namespace Input
