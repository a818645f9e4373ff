#pragma once

#include <string_view>

class Sprite;

// Pictures of what the shop sells. None when one does not ship: its place stays empty.
namespace ShopArt {
Sprite* Get(std::string_view path);
Sprite* Named(std::string_view name); // "Gift"
void ResetStatics();
} // namespace ShopArt
