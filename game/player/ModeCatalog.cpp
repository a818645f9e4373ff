/*
 * Builds the fixed table of game modes once and looks rows up by id or kind. The chosen mode is
 * kept as an id in the current player's profile, not here, so Selected() resolves that id at every
 * call and falls back to the first row if it can't be used. Select() is the way to change it: it
 * checks the id, stores it, saves the profile and then raises Changed. Repair() applies the same
 * check to a profile passed in, but neither saves nor raises the event.
 */
#include "game/player/ModeCatalog.h"

#include "engine/base/Statics.h"
#include "game/player/GuestAccount.h"
#include "game/player/Lists.h"
#include "game/ui/art/UiArt.h"

#include <algorithm>
#include <fmt/format.h>

Event<> ModeCatalog::Changed;

namespace {
const Statics::Entry reset{&ModeCatalog::ResetStatics};

// The first row doubles as the fallback of Of() and Selected(). It has the id of DefaultMode,
// "sumo", so Repair() and the fallbacks agree; keep it first.
std::vector<ModeDef> CreateModes() {
    using enum GameModeKind;
    // clang-format off
    std::vector<ModeDef> modes{
        {.Id = "sumo",       .Kind = Sumo,       .Name = "Sumo",       .Players = 8, .Seconds = 90,  .Rewards = true,  .Style = UiArt::Purple, .ThumbnailCrop = {0.12f, 0.06f, 0.76f, 0.86f}},
        {.Id = "drops",      .Kind = DropGrab,   .Name = "DropGrab",   .Players = 8, .Seconds = 75,  .Rewards = true,  .Art = "Quorbel/Shop/Drops_L", .Style = UiArt::Blue, .ThumbnailCrop = {0.12f, 0.06f, 0.76f, 0.86f}},
        {.Id = "race",       .Kind = Race,       .Name = "Race",       .Players = 8, .Seconds = 120, .Rewards = true,  .Style = UiArt::Orange, .ThumbnailCrop = {0.10f, 0.06f, 0.80f, 0.86f}},
        {.Id = "hotpotato",  .Kind = HotPotato,  .Name = "HotPotato",  .Players = 8, .Seconds = 0,   .Rewards = true,  .Style = UiArt::Red,    .ThumbnailCrop = {0.12f, 0.06f, 0.76f, 0.86f}},
        {.Id = "koth",       .Kind = KingOfHill, .Name = "KingOfHill", .Players = 8, .Seconds = 80,  .Rewards = true,  .Style = UiArt::Gold,   .ThumbnailCrop = {0.12f, 0.06f, 0.76f, 0.86f}},
        {.Id = "hexfall",    .Kind = HexFall,    .Name = "HexFall",    .Players = 8, .Seconds = 90,  .Rewards = true,  .Style = UiArt::Pink,   .ThumbnailCrop = {0.12f, 0.06f, 0.76f, 0.86f}},
        {.Id = "soccer",     .Kind = Soccer,     .Name = "Soccer",     .Players = 8, .Seconds = 90,  .Rewards = true,  .Style = UiArt::Green,  .ThumbnailCrop = {0.08f, 0.06f, 0.84f, 0.86f}},
        {.Id = "playground", .Kind = Playground, .Name = "Playground", .Players = 1, .Seconds = 0,   .Rewards = false, .Style = UiArt::Teal,   .ThumbnailCrop = {0.10f, 0.08f, 0.80f, 0.84f}},
        {.Id = "tournament", .Kind = Tournament, .Name = "Tournament", .Players = 8, .Seconds = 0,   .Rounds = 3, .Rewards = true, .NormalizedStats = true, .Art = "@crown", .Style = UiArt::Gold, .ThumbnailCrop = {0.10f, 0.06f, 0.80f, 0.86f}},
    };
    // clang-format on
    for (ModeDef& mode : modes) {
        // The keys come from the id: "sumo" gives "mode.sumo" and then "mode.sumo.desc".
        mode.NameKey = fmt::format("mode.{}", mode.Id);
        mode.DescKey = mode.NameKey + ".desc";
        mode.Available = true;
        // The picture is found by Name, not by Id: "drops" loads "Quorbel/Modes/Mode_DropGrab".
        mode.Thumbnail = "Quorbel/Modes/Mode_" + mode.Name;
    }
    return modes;
}
} // namespace

void ModeCatalog::ResetStatics() { Changed.Clear(); }

const std::vector<ModeDef>& ModeCatalog::Modes() {
    // Built at the first call and constant from then on, so pointers and references to rows stay
    // valid. ResetStatics() leaves the table alone.
    static const std::vector<ModeDef> modes = CreateModes();
    return modes;
}

const ModeDef* ModeCatalog::Find(std::string_view id) { return FindById(Modes(), id); }

const ModeDef& ModeCatalog::Of(GameModeKind kind) {
    const auto found = std::ranges::find(Modes(), kind, &ModeDef::Kind);
    return found == Modes().end() ? Modes().front() : *found;
}

const ModeDef& ModeCatalog::Selected() {
    const PlayerProfile* profile = GuestAccount::Current();
    // With no profile, an unknown id or an unavailable mode, the result is the first row.
    const ModeDef* mode = profile ? Find(profile->Mode) : nullptr;
    return mode && mode->Available ? *mode : Modes().front();
}

bool ModeCatalog::Select(std::string_view id) {
    const ModeDef* mode = Find(id);
    PlayerProfile* profile = GuestAccount::Current();
    if (!mode || !mode->Available || !profile) return false;
    // Choosing the current mode again succeeds, but skips the save and the event.
    if (profile->Mode == mode->Id) return true;
    profile->Mode = mode->Id;
    GuestAccount::Persist();
    // Raised after the profile is updated, so a listener that calls Selected() gets the new mode.
    Changed();
    return true;
}

void ModeCatalog::Repair(PlayerProfile& profile) {
    const ModeDef* mode = Find(profile.Mode);
    if (!mode || !mode->Available) profile.Mode = DefaultMode;
}
