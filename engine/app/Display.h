#pragma once

#include "engine/base/Math.h"

// The size of the picture that the player sees. Pixels count from the lower left corner.
namespace Display {
int Width();
int Height();
// The part of the screen without notches and rounded corners, in pixels.
Rect SafeArea();

// Sets the size of the picture. Called by the window layer or by tests. An empty safe area means the whole picture.
void SetSize(int width, int height, Rect safeArea = {});
void ResetStatics();
} // namespace Display
