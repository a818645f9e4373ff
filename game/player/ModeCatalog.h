#pragma once

#include "engine/base/Event.h"
#include "engine/base/Math.h"
#include "game/ui/art/UiArt.h"

#include <string>
#include <string_view>
#include <vector>

struct PlayerProfile;

enum class GameModeKind { Sumo, Playground, DropGrab, Race, HotPotato, KingOfHill, HexFall, Soccer, Tournament };

// One playable mode.
struct ModeDef {
    std::string Id; // stored in profiles and lobbies
    GameModeKind Kind = GameModeKind::Sumo;
    std::string Name; // in pictures' names, in the log and to the server
    std::string NameKey, DescKey;
    int Players = 0; // bots fill empty places
    int Seconds = 0; // shown length, 0 for none
    int Rounds = 0;  // stages of a tournament
    bool Available = false, Rewards = false;
    bool NormalizedStats = false; // every creature plays with level-1 statistics
    std::string Thumbnail;
    std::string Art; // a picture, or "@crown"
    UiArt::PillStyle Style;
    Rect ThumbnailCrop{0, 0, 1, 1}; // fractions of the picture

    // Whether others can play along: by quick play, from a room, on a server. Tournaments have their own road.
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
