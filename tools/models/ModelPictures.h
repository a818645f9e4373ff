#pragma once

#include "tools/models/Portrait.h"

#include <string>
#include <vector>

// Pictures that the screens show of models, named as their files.
struct ModelPicture {
    std::string Name;
    Portrait Art;
};
std::vector<ModelPicture> MakeItemIcons(); // of everything that creatures wear
std::vector<ModelPicture> MakeShopArt();   // eggs, the gift, the pass and heaps of drops
std::vector<ModelPicture> MakeShells();    // halves that lie exactly over their eggs and over the gift
