#pragma once

#include "engine/base/Math.h"

#include <vector>

// A finger or the mouse in this frame. Positions are pixels from the lower left corner.
struct PointerSample {
    int Id = 0; // a touch's id, or MouseId
    Vec2 Position{0.0f};
    Vec2 Start{0.0f}; // where it went down, when that was in this frame
    bool Down = false, Pressed = false, Released = false;
};

// What the player's hands do, as the match sees it.
namespace InputBridge {
inline constexpr int MouseId = -1;

// Reads this frame's pointers: touches, or the left mouse button when there is none.
void Poll();
const std::vector<PointerSample>& Pointers();

Vec2 KeyboardMove(); // opposite keys cancel
bool DashPressed();
bool AbilityPressed();
bool ThinHeld();
bool RestartPressed();
bool ConfirmPressed();
bool GalleryPressed();
bool QuitPressed(); // also a phone's back button
void ResetStatics();
} // namespace InputBridge
