#pragma once

#include "engine/base/Color.h"
#include "engine/base/Math.h"

class RectTransform;
struct ModeDef;

// Framed pictures of game modes.
namespace ModePicture {
// Adds an empty frame to a tile of this size, or to the tile's content.
RectTransform& AddWindow(RectTransform& tile, Vec2 size);
// Shows the mode's picture in the frame, replacing the previous one.
void Show(RectTransform& window, const ModeDef& mode);
} // namespace ModePicture
