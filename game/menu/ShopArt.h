#pragma once

#include "engine/base/Task.h"

#include <string>
#include <string_view>

class Sprite;

// Pictures of what the shop sells. None when one does not ship: its place stays empty.
namespace ShopArt {
Sprite* Get(std::string_view path);
Sprite* Named(std::string_view name); // "Gift"
Task<> Prepare(std::string path);     // reads it on another thread
void ResetStatics();
} // namespace ShopArt
