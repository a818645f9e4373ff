#pragma once

#include "engine/base/Task.h"

#include <string>
#include <string_view>

class Sprite;

// Pictures of the shop's goods. Null if the game has no such picture; its place then stays empty.
namespace ShopArt {
Sprite* Get(std::string_view path);
Sprite* Named(std::string_view name); // "Gift"
Task<> Prepare(std::string path);     // loads the picture on another thread
void ResetStatics();
} // namespace ShopArt
