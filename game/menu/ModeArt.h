#pragma once

#include "engine/base/Math.h"
#include "engine/base/Task.h"

class Sprite;
class Texture;
struct ModeDef;

// Pictures of the game's modes. None when one does not ship: its place stays empty.
namespace ModeArt {
Texture* Thumbnail(const ModeDef& mode);
Task<> Prepare(const ModeDef& mode); // reads the thumbnail on another thread, unless it is there
Sprite* Illustration(const ModeDef& mode);
// The part of the thumbnail that fills a window of that width over height without distortion.
Rect CropFor(const ModeDef& mode, float aspect);
void ResetStatics();
} // namespace ModeArt
