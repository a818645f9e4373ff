#pragma once

#include "game/core/BotRoster.h"

#include <vector>

class GameBootstrap;
class MatchFlow;
struct ModeDef;
struct RoomStart;

// The road from a room into its match, and back to those who played it.
class RoomFlow {
public:
    RoomFlow(GameBootstrap& director, MatchFlow& matches) : director(director), matches(matches) {}

    void Listen(); // to the rooms, from now on
    // False when the player can't come now: he is asked again.
    bool StartRoomMatch(const RoomStart& start);

    bool IsPlaying() const { return !roomLineup.empty(); } // a room's match on this device
    const std::vector<BotProfile>& Lineup() const { return roomLineup; }
    void ReturnToRoom(); // once the menu is there; nothing for those who are in none

private:
    void StartLocalStandInMatch(const ModeDef& mode, const RoomStart& start);

    GameBootstrap& director;
    MatchFlow& matches;
    std::vector<BotProfile> roomLineup; // against whom the player plays: bots, some in the place of others
};
