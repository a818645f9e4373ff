#pragma once

#include "game/look/NorbleStyle.h"
#include "game/player/cosmetics/CosmeticCatalog.h"

#include <array>
#include <string>
#include <string_view>
#include <vector>

// One computer-controlled character.
struct BotProfile {
    std::string NameKey; // or a literal name behind "="
    std::string Style;   // creature class
    std::string Color;   // empty for the first one
    float Skill = 0.5f;
    CosmeticLook Outfit;

    NorbleStyle Look() const;
};

namespace BotRoster {
const std::array<BotProfile, 9>& All();
std::vector<BotProfile> DrawLineup(int count);
// The lineup drawn last, when it is long enough, so that those shown before the match play it.
std::vector<BotProfile> TakeLineup(int count);
CosmeticLook OutfitOf(std::string_view nameKey);
void ResetStatics();
} // namespace BotRoster
