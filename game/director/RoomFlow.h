#pragma once

#include "engine/base/Task.h"
#include "game/core/BotRoster.h"

#include <functional>
#include <string>
#include <vector>

class NetFlow;
class Stage;
struct ModeDef;
struct RoomStart;

// The road from a room into its match, and back to those who played it. It is played on a game server, else on the
// host's device, and where neither can be reached, here: with bots in the others' places.
class RoomFlow : public Tasks::Host {
public:
    RoomFlow(Stage& stage, NetFlow& net) : stage(stage), net(net) {}
    std::function<void(const ModeDef& mode)> PlayRequested; // on this device, against the lineup

    void Listen(); // to the rooms, from now on
    // False when the player can't come now: he is asked again.
    bool StartRoomMatch(const RoomStart& start);

    bool IsPlaying() const { return !roomLineup.empty(); } // a room's match on this device
    const std::vector<BotProfile>& Lineup() const { return roomLineup; }
    void ReturnToRoom(); // once the menu is there; nothing for those who are in none

private:
    // Each belongs to one start, and ends with it.
    Task<> RoomServerJoinRoutine(const ModeDef& mode, RoomStart start, int token);
    Task<> RoomHostStartRoutine(const ModeDef& mode, RoomStart start, int token);
    Task<> RoomJoinRoutine(const ModeDef& mode, RoomStart start, int token);
    Task<bool> Join(RoomStart start, std::string ticket, float timeout); // the match of this room and no other
    Task<> AwaitSetup(const ModeDef& mode, RoomStart start, int token, float seconds);

    bool RoomStartGone(int token) const; // a newer one came, he has left the room, or plays already
    void StartLocalStandInMatch(const ModeDef& mode, const RoomStart& start);

    Stage& stage;
    NetFlow& net;
    std::vector<BotProfile> roomLineup; // against whom the player plays: bots, some in the place of others
    int roomStartToken = 0;             // of the start that counts
};
