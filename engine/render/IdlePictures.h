#pragma once

#include "engine/base/Ref.h"
#include "engine/base/Task.h"

class Texture;

// Frees the pixels of pictures that are not visible for a while, such as those of the menu during a match, and loads
// them again before the menu opens. A picture that is needed earlier is loaded on first use.
namespace IdlePictures {
void Add(Texture& picture);
void Release(); // takes some milliseconds, so don't call it during an animation
void Restore(); // loads them again on another thread
// Loads a single picture again while the others stay released.
Task<> Restore(Ref<Texture> picture);
void ResetStatics();
} // namespace IdlePictures
