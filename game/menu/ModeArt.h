#pragma once

#include "engine/base/Math.h"
#include "engine/base/Task.h"

class Sprite;
class Texture;
struct ModeDef;

// Pictures of the game modes. Null if the game has no such picture; its place then stays empty.
namespace ModeArt {
Texture* Thumbnail(const ModeDef& mode);
Task<> Prepare(const ModeDef& mode); // loads the thumbnail on another thread, unless it is loaded already
Sprite* Illustration(const ModeDef& mode);
// The part of the thumbnail that fills a window of this aspect ratio (width / height) without distortion.
Rect CropFor(const ModeDef& mode, float aspect);
void ResetStatics();
} // namespace ModeArt
