/*
 * Describes the looks of a creature as two kinds of records, materials and colours, which the rest
 * of the game refers to by string id. The Find functions return null for an unknown id, while the
 * OrDefault functions always return a record. A style and a colour id together give the finished
 * look, its accent and its portrait.
 */
#pragma once

#include "engine/base/Color.h"
#include "engine/base/Task.h"
#include "game/look/NorbleStyle.h"
#include "game/player/Rarity.h"
#include "game/ui/art/PillStyle.h"

#include <string>
#include <string_view>
#include <vector>

class Sprite;
struct PlayerProfile;

struct StyleDef {
    std::string Id;
    NorbleMaterialKind Kind = NorbleMaterialKind::Jelly;
    ::Rarity Rarity = ::Rarity::Common;
    // Empty if the picture depends on the colour; Portrait then uses the one from ColorDef.
    std::string Portrait;

    std::string NameKey() const { return NorbleStyle::LabelKey(Kind); }
};

struct ColorDef {
    std::string Id;
    Color Tint;
    // Repair takes the colour away from a profile below this level.
    int UnlockLevel = 1;
    std::string Portrait;

    std::string NameKey() const { return "color." + Id; }
};

// The materials and colours that a creature can have, and their portraits.
namespace SkinCatalog {
inline constexpr std::string_view DefaultStyle = "jelly";
// Must name a colour that is unlocked from the start, because Repair assigns it without checking
// the level.
inline constexpr std::string_view DefaultColor = "blue";

const std::vector<StyleDef>& Styles();
const std::vector<ColorDef>& Colors();
const StyleDef* FindStyle(std::string_view id);
const ColorDef* FindColor(std::string_view id);
const StyleDef& StyleOrDefault(std::string_view id);
const ColorDef& ColorOrDefault(std::string_view id);
NorbleStyle BuildStyle(std::string_view styleId, std::string_view colorId);
Color Accent(std::string_view styleId, std::string_view colorId);

Sprite* Portrait(std::string_view styleId, std::string_view colorId);
Sprite* ColorPortrait(const ColorDef& color);
Sprite* LoadPortraitOrNull(std::string_view path);
Sprite* LoadPortrait(std::string_view path); // falls back to the blue mascot if the picture is missing
Task<> PreparePortraits();                   // loads all portraits on another thread

std::string RarityKey(Rarity rarity);
const UiArt::PillStyle& RarityStyle(Rarity rarity);
Color RarityColor(Rarity rarity);

void Repair(PlayerProfile& profile);
void ResetStatics();
} // namespace SkinCatalog
