/*
 * Turns a look into text entries and back, with the same keys in Read and Write, and picks a
 * colour by player id when there is no look to read.
 */
#include "game/online/PublicLook.h"

#include "engine/base/Hash.h"
#include "engine/base/Parse.h"
#include "engine/base/Unicode.h"
#include "game/player/cosmetics/SkinCatalog.h"

#include <fmt/format.h>

PublicLook PublicLook::Read(const TextMap& look) {
    PublicLook read;
    read.Style = look.Get("style");
    if (!SkinCatalog::FindStyle(read.Style)) read.Style = SkinCatalog::DefaultStyle;
    read.Color = look.Get("color");
    if (!SkinCatalog::FindColor(read.Color)) read.Color = SkinCatalog::Colors().front().Id;
    // Without this entry the level stays at its default of 1, while text that is not a number
    // gives 0.
    if (const std::string* level = look.Find("level")) read.Level = Parse::Int(*level).value_or(0);
    read.Outfit = {look.Get("hat"), look.Get("accessory"), look.Get("eyes"), look.Get("mouth"), look.Get("skin")};
    return read;
}

const std::string& PublicLook::ColorOf(std::string_view playerId) {
    const std::vector<ColorDef>& colors = SkinCatalog::Colors();
    // The result also depends on the number and order of the colours in the catalogue, so adding
    // one changes the colour of many ids.
    return colors[Hash::Fnv(Unicode::Units(playerId)) % colors.size()].Id;
}

void PublicLook::Write(TextMap& look) const {
    look.Set("style", Style);
    look.Set("color", Color);
    look.Set("level", fmt::format("{}", Level));
    for (const auto& [key, id] :
         {std::pair("hat", &Outfit.Hat), std::pair("accessory", &Outfit.Accessory), std::pair("eyes", &Outfit.Eyes),
          std::pair("mouth", &Outfit.Mouth), std::pair("skin", &Outfit.Skin)})
        if (!id->empty()) look.Set(key, *id);
}
