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

// Takes the player from a room into its match and back to the room. The match runs on a game server or on the host's
// device. When neither can be reached it runs on this device, with bots in place of the other players.
class RoomFlow : public Tasks::Host {
public:
    RoomFlow(Stage& stage, NetFlow& net) : stage(stage), net(net) {}
    std::function<void(const ModeDef& mode)> PlayRequested; // starts a match here against the bots in Lineup()

    void Listen(); // reacts to the start of room matches from now on
    // Returns false when the player can't join right now. The room then asks again.
    bool StartRoomMatch(const RoomStart& start);

    bool IsPlaying() const { return !roomLineup.empty(); } // true during a room's match on this device
    const std::vector<BotProfile>& Lineup() const { return roomLineup; }
    void ReturnToRoom(); // call it once the menu is shown; does nothing outside a room

private:
    // Each of these belongs to one start of a match, given by its token, and ends when a newer start replaces it.
    Task<> RoomServerJoinRoutine(const ModeDef& mode, RoomStart start, int token);
    Task<> RoomHostStartRoutine(const ModeDef& mode, RoomStart start, int token);
    Task<> RoomJoinRoutine(const ModeDef& mode, RoomStart start, int token);
    Task<bool> Join(RoomStart start, std::string ticket, float timeout); // joins the match of this room only
    Task<> AwaitSetup(const ModeDef& mode, RoomStart start, int token, float seconds);

    bool RoomStartGone(int token) const; // replaced by a newer start, or the player has left the room or the menu
    void StartLocalStandInMatch(const ModeDef& mode, const RoomStart& start);

    Stage& stage;
    NetFlow& net;
    std::vector<BotProfile> roomLineup; // the player's opponents: bots, some of them in place of room members
    int roomStartToken = 0;             // number of the latest start; older ones are dropped
};
