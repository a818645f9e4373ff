#pragma once

#include "game/backend/TextMap.h"
#include "game/player/cosmetics/CosmeticCatalog.h"

#include <string>
#include <string_view>

// What other players see of a player. Sent as a TextMap in friend lists, leaderboards and rooms.
struct PublicLook {
    std::string Style, Color;
    int Level = 1;
    CosmeticLook Outfit;

    // Reads a look sent by another player; unknown values are replaced by defaults.
    static PublicLook Read(const TextMap& look);
    void Write(TextMap& look) const;
    // A colour for a player whose look is unknown. The same id always gives the same colour.
    static const std::string& ColorOf(std::string_view playerId);
};
