#pragma once

#include "engine/base/Math.h"

// The picture that the player looks at. Pixels count from the lower left corner.
namespace Display {
int Width();
int Height();
// The part without notches and rounded corners, in pixels.
Rect SafeArea();

// The window layer, or a test, tells it. An empty safe area means the whole picture.
void SetSize(int width, int height, Rect safeArea = {});
void ResetStatics();
} // namespace Display
