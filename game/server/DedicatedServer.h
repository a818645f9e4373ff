#pragma once

#include "engine/scene/Component.h"
#include "game/server/ServerApi.h"
#include "game/server/ServerState.h"
#include "game/server/StatusPage.h"

#include <string>

class GameBootstrap;
struct NetPeer;

// Runs the game as a dedicated server, without a local player or graphics. Players gather in its lobby, it hosts a
// match for them, shows the results, and starts again, until the program is ended.
class DedicatedServer final : public Component {
public:
    static constexpr int PortTaken = 2; // exit code if the port is in use or the network session is lost

    explicit DedicatedServer(GameBootstrap& director);

    const ServerState& State() const { return state; }
    int StatusPort() const { return page.Port(); }

    void Start() override;

private:
    Task<> ServerRoutine();
    void Announce() const;
    void Listen();

    void EnterLobby();
    Task<bool> GatherRoom();   // waits for a room's players; false if none came or another room has reserved the server
    Task<bool> GatherPublic(); // waits for players of a public match; false if the server must return to the lobby
    Task<bool> StartMatch();
    Task<> RunMatch();
    Task<> ShowResults();
    Task<> LeaveMatch();

    bool AwaitsRoom(); // whether players of a room are here, but the server is not reserved for them yet
    int RoomPeers() const;
    void KickRoomPeers(const std::string& reason, std::string_view why);
    void Enter(ServerPhase phase, float countdown); // changes the phase and tells all players
    Task<> Wait();                                  // tells all players the current state, then waits half a second
    void BroadcastLobby();
    void OnServerQuitting();

    GameBootstrap& director;
    ServerState state;
    ServerApi api{state};
    StatusPage page;
    std::size_t rotationIndex = 0;        // index of the next public match's mode in the configured list
    std::optional<double> roomPeersSince; // when the first room player arrived, in seconds since the program started
};
