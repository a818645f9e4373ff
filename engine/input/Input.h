#pragma once

#include "engine/base/Math.h"

#include <string>
#include <string_view>
#include <vector>

// Keys that the game uses, named after what is printed on them.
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

// A finger on the screen. It stays in the list for the frame in which it lifts.
struct Touch {
    int Id = 0;
    Vec2 Position{0.0f}; // position of the finger in pixels from the lower left corner
    Vec2 Start{0.0f};    // where the finger first touched the screen
    bool Held = false, Pressed = false, Released = false;
};

struct ButtonState {
    bool Held = false, Pressed = false, Released = false;
};

// The state of a mouse button, and where it was last pressed and released: the mouse may travel far in a slow frame.
struct MouseButtonState : ButtonState {
    Vec2 PressPosition{0.0f}, ReleasePosition{0.0f};
};

// A key that was pressed or repeats. Text fields use it, because they need keys and typed letters in order.
struct KeyStroke {
    Key What = Key::None;
    int TypedBefore = 0; // bytes of typed text that came before this key
    bool Shift = false, Control = false, Alt = false, Command = false;
};

// Keys, mouse, touches and typed text of the current frame. The window layer reports them, and so do tests.
namespace Input {
const std::vector<Touch>& Touches();

Vec2 MousePosition(); // the mouse's position in pixels; left of the screen until a mouse is seen
MouseButtonState Mouse(MouseButton button);
Vec2 Wheel(); // notches that the mouse wheel turned this frame; up and right are positive

ButtonState KeyState(Key key);
inline bool IsHeld(Key key) { return KeyState(key).Held; }
inline bool WasPressed(Key key) { return KeyState(key).Pressed; }
// True when the key was just pressed, or repeats because it is held. For text fields.
bool Repeats(Key key);
const std::vector<KeyStroke>& Strokes();
// The text typed this frame in UTF-8, and the word that an input method is still composing.
const std::string& Typed();
const std::string& Composing();

// Opens the on-screen keyboard for a text field. The area is the place of the text, in pixels.
void StartTyping(Rect area);
void StopTyping();
bool IsTyping();
Rect TypingArea();

// Feed functions report input events. A press and a release in the same frame both count.
void FeedTouch(int id, Vec2 position, bool held);
void FeedMouse(Vec2 position);
void FeedMouse(MouseButton button, bool held);
void FeedWheel(Vec2 notches);
void FeedKey(Key key, bool held, bool repeat = false);
void FeedText(std::string_view text);
void FeedComposing(std::string_view text);

// Clears everything that lasts only one frame. Called by the frame loop at the end of a frame.
void EndFrame();
// Releases all keys, buttons and touches, because the window lost the focus.
void ReleaseAll();
// True when ReleaseAll was called this frame. Its releases must not count as clicks.
bool Interrupted();
void ResetStatics();
} // namespace Input
