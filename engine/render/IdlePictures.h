#pragma once

#include "engine/base/Ref.h"
#include "engine/base/Task.h"

class Texture;

// Pictures from ImageFile::Load that nobody sees for a while, such as those of the menu's pages during a match. Their
// pixels are freed meanwhile and read again before the pages open. A picture that is needed earlier is read at once.
namespace IdlePictures {
void Add(Texture& picture);
void Release(); // when no picture waits: it takes some milliseconds
void Restore(); // on another thread
// Only this one: for those who need it while the others are released.
Task<> Restore(Ref<Texture> picture);
void ResetStatics();
} // namespace IdlePictures
