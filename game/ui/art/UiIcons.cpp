/*
 * Supplies the sprite for an icon, preferring a picture from the art folder and otherwise drawing
 * a glyph once and keeping it. UiIconArt maps icons and currencies to picture names and loads
 * them, while UiIcons adds the drawn fallback and measures the visible part of a picture. Sprites
 * and measurements stay in static caches until the registered reset functions clear them.
 */
#include "game/ui/art/UiIcons.h"

#include "engine/base/Statics.h"
#include "engine/render/Sprite.h"
#include "game/core/AbilityKind.h"
#include "game/look/SdfCanvas.h"
#include "game/player/PlayerWallet.h"
#include "game/ui/art/SpriteCache.h"
#include "game/ui/art/UiIcon.h"
#include "game/ui/art/UiIconGlyphs.h"

#include <fmt/format.h>
#include <map>

namespace {
constexpr int GlyphSize = 128; // pixels
constexpr std::string_view ArtFolder = "Quorbel/UiIcons/Icon_";

// clang-format off
constexpr std::string_view Names[] = {
    "None", "Gear", "Close", "Check", "Back", "Forward", "Plus", "Globe", "Speaker", "Music", "Vibrate", "Info",
    "Alert", "Star", "Play", "Palette", "Drop", "Gem", "Dice", "Edit", "User", "Bag", "Hanger", "Trophy", "Users",
    "Calendar", "Home", "Pause", "Lock", "Copy", "Gift", "Crown", "Clock", "Bolt", "Norble", "Egg", "Merge",
    "RoleHeavy", "RoleStriker", "RoleAgile", "RoleControl", "AbilityWave", "AbilityBlackHole", "AbilityIron",
    "AbilityShell", "AbilityMeteor", "AbilityRush", "AbilityJet", "AbilityInk", "ArrowUp", "ArrowDown", "Sparkle",
    "Aura", "Eye", "Hat", "Glasses", "Mouth", "Pattern", "NoneSign", "TryOn", "Target", "Medal", "Ticket", "Reroll",
    "Checklist", "Cloud", "CloudOff", "Door", "Link", "Mail", "Key", "Cart", "AdsOff", "Search", "Hourglass",
};
// clang-format on
static_assert(std::size(Names) == static_cast<std::size_t>(UiIcon::Hourglass) + 1);

// Icons missing here get an empty name, which makes UiIconArt::Get return null and leads to a
// drawn glyph. Names may repeat: Trophy and Medal share one picture.
constexpr struct {
    UiIcon Icon;
    std::string_view Art;
} Art[] = {
    {UiIcon::Gear, "Settings"}, {UiIcon::Drop, "Damla"},        {UiIcon::Gem, "Kristal"},
    {UiIcon::Bag, "Shop"},      {UiIcon::Hanger, "Wardrobe"},   {UiIcon::Trophy, "Leaderboard"},
    {UiIcon::Users, "Friends"}, {UiIcon::Calendar, "Events"},   {UiIcon::Gift, "Gift"},
    {UiIcon::Crown, "Crown"},   {UiIcon::Bolt, "Bolt"},         {UiIcon::Norble, "Norble"},
    {UiIcon::Target, "Quests"}, {UiIcon::Medal, "Leaderboard"}, {UiIcon::Ticket, "Ticket"},
    {UiIcon::Door, "Room"},
};

// Owns the drawn sprites, so pointers from UiIcons::Get to them die when ResetStatics clears the
// map.
std::map<UiIcon, std::unique_ptr<Sprite>> glyphs;
std::map<std::string, Rect, std::less<>> inks; // visible part of each picture, by the picture's name
SpriteCache art("[Quorbel] UI ikonu yok: Resources/");
const Statics::Entry resetGlyphs{&UiIcons::ResetStatics}, resetArt{&UiIconArt::ResetStatics};

std::string NameOf(UiIcon icon) {
    const auto number = static_cast<std::size_t>(icon);
    return fmt::format("UiIcon_{}",
                       number < std::size(Names) ? std::string(Names[number]) : std::to_string(static_cast<int>(icon)));
}
} // namespace

Sprite* UiIcons::Get(UiIcon icon) {
    if (icon == UiIcon::None) return nullptr;
    if (Sprite* drawing = UiIconArt::Get(UiIconArt::NameOf(icon))) return drawing;
    // The lookup inserts an empty entry for a new icon, and the reference lets the sprite be
    // stored there without a second search.
    std::unique_ptr<Sprite>& glyph = glyphs[icon];
    if (!glyph) {
        SdfCanvas canvas(GlyphSize, GlyphSize);
        UiIconGlyphs::Paint(canvas, icon);
        glyph = canvas.ToSprite(::NameOf(icon));
    }
    return glyph.get();
}

bool UiIcons::IsColored(UiIcon icon) {
    return icon == UiIcon::Drop || icon == UiIcon::Gem || UiIconArt::Get(UiIconArt::NameOf(icon));
}

UiIcon UiIcons::Of(AbilityKind ability) {
    // Relies on both enums listing the abilities in the same order: number 2 gives the second icon
    // after AbilityWave. Numbers past InkPool, and negative ones, which turn huge as unsigned, end
    // at the last icon.
    const auto number = static_cast<unsigned>(ability), last = static_cast<unsigned>(AbilityKind::InkPool);
    return static_cast<UiIcon>(static_cast<unsigned>(UiIcon::AbilityWave) + std::min(number, last));
}

Rect UiIcons::InkOf(const Sprite& picture) {
    const auto known = inks.find(picture.Name());
    if (known != inks.end()) return known->second;
    constexpr std::uint8_t Seen = 128; // smallest visible alpha: soft shadows don't count
    const Texture& texture = *picture.Image();
    const Rect& area = picture.Area(); // several pictures may share a texture
    // The corners start swapped, so the first visible pixel sets both. If there is none, they stay
    // swapped and the whole picture counts as ink below.
    Vec2 low = area.Max(), high = area.Min();
    for (int y = static_cast<int>(area.Y); y < static_cast<int>(area.YMax()); ++y) {
        const Color32* row = texture.Pixels().data() + y * texture.Width();
        for (int x = static_cast<int>(area.X); x < static_cast<int>(area.XMax()); ++x) {
            if (row[x].A < Seen) continue;
            low = glm::min(low, Vec2(x, y));
            // The upper corner lies one past the pixel, so a single pixel has size 1. In an area
            // from 128 to 256, visible columns 160 to 223 give 0.25 to 0.75.
            high = glm::max(high, Vec2(x + 1, y + 1));
        }
    }
    const Rect ink = high.x > low.x
                         ? Rect::FromCorners((low - area.Min()) / area.Size(), (high - area.Min()) / area.Size())
                         : Rect{0, 0, 1, 1};
    return inks[picture.Name()] = ink;
}

// Takes the list by value because the coroutine outlives the caller's expression. Waiting a frame
// before each icon spreads out the drawing and measuring, whose results stay cached.
Task<> UiIcons::Prepare(std::vector<UiIcon> icons) {
    for (const UiIcon icon : icons) {
        co_await NextFrame();
        if (const Sprite* picture = Get(icon)) InkOf(*picture);
    }
}

void UiIcons::ResetStatics() {
    glyphs.clear();
    inks.clear();
}

Sprite* UiIconArt::Get(std::string_view name) {
    return name.empty() ? nullptr : art.Load(fmt::format("{}{}", ArtFolder, name));
}

Sprite* UiIconArt::Of(Currency currency) { return Get(currency == Currency::Kristal ? "Kristal" : "Damla"); }

std::string_view UiIconArt::NameOf(UiIcon icon) {
    for (const auto& [glyph, name] : Art)
        if (glyph == icon) return name;
    return {};
}

void UiIconArt::ResetStatics() { art.Clear(); }
