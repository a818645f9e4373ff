/*
 * Resolves style and colour ids against two fixed tables and turns a pair of them into a material
 * style, an accent colour or a portrait. Unknown ids fall back to the first row of their table, so
 * these functions can work with whatever a profile holds. Portraits share one sprite cache, which
 * PreparePortraits can fill ahead of use and ResetStatics empties. Rarities have a table of their
 * own for their text key and pill style. Repair puts an unknown or still locked colour back to the
 * default.
 */
#include "game/player/cosmetics/SkinCatalog.h"

#include "engine/base/Statics.h"
#include "game/player/Lists.h"
#include "game/player/PlayerProfile.h"
#include "game/player/progress/PlayerLevel.h"
#include "game/ui/art/BootArt.h"
#include "game/ui/art/SpriteCache.h"
#include "game/ui/art/UiArt.h"

namespace {
using enum NorbleMaterialKind;
using enum Rarity;

struct RarityRow {
    const char* Key;
    // An address is a constant expression, which lets the table be constexpr.
    const UiArt::PillStyle* Style;
};
// RowOf uses the rarity's number as the index, so the rows must stay in the order of the enum.
constexpr RarityRow Rarities[] = {
    {"rarity.common", &UiArt::Green},
    {"rarity.rare", &UiArt::Blue},
    {"rarity.epic", &UiArt::Purple},
    {"rarity.legendary", &UiArt::Gold},
};

const RarityRow& RowOf(Rarity rarity) {
    const auto row = static_cast<std::size_t>(rarity);
    // A value outside the table is shown as common. Negative values turn into huge unsigned ones
    // and end up there too.
    return Rarities[row < std::size(Rarities) ? row : 0];
}

// The pivot is the point where the creature in the picture touches the ground.
SpriteCache portraits("[Quorbel] Kaplama görseli yok: Resources/", {0.5f, 0.127f});

const Statics::Entry reset{&SkinCatalog::ResetStatics};
} // namespace

void SkinCatalog::ResetStatics() { portraits.Clear(); }

// clang-format off
const std::vector<StyleDef>& SkinCatalog::Styles() {
    // Created on the first call and never changed, so pointers and references to the rows stay
    // valid. The first row is the fallback for unknown ids. Jelly has no portrait of its own
    // because its picture depends on the colour.
    static const std::vector<StyleDef> styles{
        {"jelly",  Jelly,  Common,    ""},
        {"chrome", Chrome, Common,    "Quorbel/Skins/Skin_Chrome"},
        {"pearl",  Pearl,  Rare,      "Quorbel/Skins/Skin_Pearl"},
        {"water",  Water,  Rare,      "Quorbel/Skins/Skin_Water"},
        {"ink",    Ink,    Epic,      "Quorbel/Skins/Skin_Ink"},
        {"lava",   Lava,   Epic,      "Quorbel/Skins/Skin_Lava"},
        {"galaxy", Galaxy, Legendary, "Quorbel/Skins/Skin_Galaxy"},
        {"gold",   Gold,   Legendary, "Quorbel/Skins/Skin_Gold"},
    };
    return styles;
}

const std::vector<ColorDef>& SkinCatalog::Colors() {
    // The number is the player level that unlocks the colour. The first row is the fallback and is
    // available from level 1.
    static const std::vector<ColorDef> colors{
        {"blue",   {0.25f, 0.62f, 1.00f}, 1,  "Quorbel/Boot/Mascot_Blue"},
        {"green",  {0.35f, 0.92f, 0.25f}, 2,  "Quorbel/Boot/Mascot_Green"},
        {"pink",   {1.00f, 0.45f, 0.75f}, 3,  "Quorbel/Boot/Mascot_Pink"},
        {"yellow", {1.00f, 0.80f, 0.18f}, 4,  "Quorbel/Boot/Mascot_Gold"},
        {"orange", {1.00f, 0.50f, 0.15f}, 5,  "Quorbel/Boot/Mascot_Orange"},
        {"purple", {0.60f, 0.30f, 1.00f}, 7,  "Quorbel/Skins/Skin_JellyPurple"},
        {"teal",   {0.10f, 0.85f, 0.85f}, 9,  "Quorbel/Skins/Skin_JellyTeal"},
        {"red",    {1.00f, 0.20f, 0.30f}, 12, "Quorbel/Skins/Skin_JellyRed"},
    };
    return colors;
}
// clang-format on

const StyleDef* SkinCatalog::FindStyle(std::string_view id) { return FindById(Styles(), id); }
const ColorDef* SkinCatalog::FindColor(std::string_view id) { return FindById(Colors(), id); }

const StyleDef& SkinCatalog::StyleOrDefault(std::string_view id) {
    const StyleDef* style = FindStyle(id);
    return style ? *style : Styles().front();
}

const ColorDef& SkinCatalog::ColorOrDefault(std::string_view id) {
    const ColorDef* color = FindColor(id);
    return color ? *color : Colors().front();
}

NorbleStyle SkinCatalog::BuildStyle(std::string_view styleId, std::string_view colorId) {
    const NorbleMaterialKind kind = StyleOrDefault(styleId).Kind;
    // Ink is always black, whatever colour was chosen.
    return NorbleStyle::Create(kind, kind == Ink ? Color::Black : ColorOrDefault(colorId).Tint);
}

Color SkinCatalog::Accent(std::string_view styleId, std::string_view colorId) {
    // Jelly shows the chosen tint itself; for other materials the built style decides the accent.
    return StyleOrDefault(styleId).Kind == Jelly ? ColorOrDefault(colorId).Tint
                                                 : BuildStyle(styleId, colorId).AccentColor;
}

Sprite* SkinCatalog::Portrait(std::string_view styleId, std::string_view colorId) {
    const StyleDef& style = StyleOrDefault(styleId);
    // "jelly" with "teal" gives the teal jelly picture, while "gold" gives the same picture for
    // every colour.
    return LoadPortrait(style.Portrait.empty() ? ColorOrDefault(colorId).Portrait : style.Portrait);
}

Sprite* SkinCatalog::ColorPortrait(const ColorDef& color) { return LoadPortrait(color.Portrait); }
Sprite* SkinCatalog::LoadPortraitOrNull(std::string_view path) { return portraits.Find(path); }

Sprite* SkinCatalog::LoadPortrait(std::string_view path) {
    Sprite* picture = portraits.Load(path);
    return picture ? picture : BootArt::Mascot(MascotKind::Blue);
}

Task<> SkinCatalog::PreparePortraits() {
    // The paths are copied into a local list, which lives on in the coroutine while it is
    // suspended.
    std::vector<std::string> paths;
    for (const StyleDef& style : Styles()) paths.push_back(style.Portrait);
    for (const ColorDef& color : Colors()) paths.push_back(color.Portrait);
    // Waits for one picture before starting the next.
    for (const std::string& path : paths) co_await portraits.Prepare(path);
}

std::string SkinCatalog::RarityKey(Rarity rarity) { return RowOf(rarity).Key; }
const UiArt::PillStyle& SkinCatalog::RarityStyle(Rarity rarity) { return *RowOf(rarity).Style; }
Color SkinCatalog::RarityColor(Rarity rarity) { return RarityStyle(rarity).Bottom; }

void SkinCatalog::Repair(PlayerProfile& profile) {
    const ColorDef* color = FindColor(profile.Color);
    // At level 6, purple (7) goes back to blue, while orange (5) stays. Only the profile in memory
    // changes; saving is up to the caller.
    if (!color || color->UnlockLevel > PlayerLevel::LevelOf(profile.Xp)) profile.Color = DefaultColor;
}
