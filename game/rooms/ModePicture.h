#pragma once

#include "engine/base/Color.h"
#include "engine/base/Math.h"

class RectTransform;
struct ModeDef;

// Windows through which one looks at a mode.
namespace ModePicture {
// In a tile of that size, or in its content.
RectTransform& AddWindow(RectTransform& tile, Vec2 size);
void Show(RectTransform& window, const ModeDef& mode); // in place of the one before
} // namespace ModePicture
