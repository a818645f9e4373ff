#pragma once

#include "engine/base/Event.h"
#include "engine/base/Math.h"
#include "game/ui/art/PillStyle.h"

#include <string>
#include <string_view>
#include <vector>

struct PlayerProfile;

enum class GameModeKind { Sumo, Playground, DropGrab, Race, HotPotato, KingOfHill, HexFall, Soccer, Tournament };

// A game mode that players can choose.
struct ModeDef {
    std::string Id; // the mode's id in profiles and lobbies
    GameModeKind Kind = GameModeKind::Sumo;
    std::string Name; // the mode's name in picture files, log lines and tournament results
    std::string NameKey, DescKey;
    int Players = 0; // seats in a match; bots fill the free ones
    int Seconds = 0; // match length shown to the player, 0 if there is none
    int Rounds = 0;  // number of rounds in a tournament
    bool Available = false, Rewards = false;
    bool NormalizedStats = false; // true if upgrades don't count: every creature plays with level-1 statistics
    std::string Thumbnail;
    std::string Art; // resource path of the mode's icon, or "@crown" for the drawn crown
    UiArt::PillStyle Style;
    Rect ThumbnailCrop{0, 0, 1, 1}; // part of the thumbnail to show, in fractions of its size

    // Whether the mode can be played online: in quick play, in rooms and on servers. Tournaments are started
    // differently.
    bool SupportsQuickPlay() const { return Available && Players > 1 && Kind != GameModeKind::Tournament; }
};

namespace ModeCatalog {
inline constexpr std::string_view DefaultMode = "sumo";

const std::vector<ModeDef>& Modes();
const ModeDef* Find(std::string_view id);
const ModeDef& Of(GameModeKind kind);
const ModeDef& Selected();
bool Select(std::string_view id);
void Repair(PlayerProfile& profile);
extern Event<> Changed;
void ResetStatics();
} // namespace ModeCatalog
