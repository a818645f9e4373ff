#pragma once

#include "game/look/NorbleStyle.h"
#include "game/player/cosmetics/CosmeticCatalog.h"

#include <array>
#include <string>
#include <string_view>
#include <vector>

// A bot character.
struct BotProfile {
    std::string NameKey; // text key of the name, or "=" followed by a literal name
    std::string Style;   // creature class of the bot
    std::string Color;   // colour id; empty for the first colour of the class
    float Skill = 0.5f;
    CosmeticLook Outfit;

    NorbleStyle Look() const;
};

namespace BotRoster {
const std::array<BotProfile, 9>& All();
std::vector<BotProfile> DrawLineup(int count);
// Returns the lineup that was drawn last, if it is long enough, so that the bots shown before a match also play in it.
// Otherwise draws a new one.
std::vector<BotProfile> TakeLineup(int count);
CosmeticLook OutfitOf(std::string_view nameKey);
void ResetStatics();
} // namespace BotRoster
