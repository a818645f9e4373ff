#pragma once

#include "game/backend/TextMap.h"
#include "game/player/cosmetics/CosmeticCatalog.h"

#include <string>
#include <string_view>

// What others see of a player. Friend lists, boards and rooms carry it as texts by name.
struct PublicLook {
    std::string Style, Color;
    int Level = 1;
    CosmeticLook Outfit;

    static PublicLook Read(const TextMap& look); // what this version does not know gets the usual
    void Write(TextMap& look) const;
    // Of somebody whose look nobody knows: his id gives him one that he keeps.
    static const std::string& ColorOf(std::string_view playerId);
};
