#pragma once

#include "game/backend/TextMap.h"
#include "game/player/CosmeticCatalog.h"

#include <string>

// What others see of a player. Friend lists, boards and rooms carry it as texts by name.
struct PublicLook {
    std::string Style, Color;
    int Level = 1;
    CosmeticLook Outfit;

    static PublicLook Read(const TextMap& look); // what this version does not know gets the usual
    void Write(TextMap& look) const;
};
