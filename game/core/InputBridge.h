#pragma once

#include "engine/base/Math.h"

#include <vector>

// State of a finger or the mouse in this frame. Positions are in pixels from the lower left corner.
struct PointerSample {
    int Id = 0; // id of the touch, or MouseId
    Vec2 Position{0.0f};
    Vec2 Start{0.0f}; // position where the press began
    bool Down = false, Pressed = false, Released = false;
};

// The player's input during a match.
namespace InputBridge {
inline constexpr int MouseId = -1;

// Reads this frame's pointers: touches, or the left mouse button if there are none.
void Poll();
const std::vector<PointerSample>& Pointers();

Vec2 KeyboardMove(); // direction of the movement keys; opposite keys cancel each other out
bool DashPressed();
bool AbilityPressed();
bool ThinHeld();
bool RestartPressed();
bool ConfirmPressed();
bool GalleryPressed();
bool QuitPressed(); // Escape, or the back button of a phone
void ResetStatics();
} // namespace InputBridge
