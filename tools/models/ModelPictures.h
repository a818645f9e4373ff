#pragma once

#include "tools/models/Portrait.h"

#include <string>
#include <vector>

// A picture of a 3D model for the UI, with the name of its file.
struct ModelPicture {
    std::string Name;
    Portrait Art;
};
std::vector<ModelPicture> MakeItemIcons(); // all hats and accessories
std::vector<ModelPicture> MakeShopArt();   // eggs, the gift, the season pass and piles of drops
// Both halves of each egg and of the gift. They fit exactly over the whole picture.
std::vector<ModelPicture> MakeShells();
