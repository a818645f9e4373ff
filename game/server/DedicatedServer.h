#pragma once

#include "engine/scene/Component.h"
#include "game/server/ServerApi.h"
#include "game/server/ServerState.h"
#include "game/server/StatusPage.h"

#include <string>

class GameBootstrap;
struct NetPeer;

// The game as a server: nobody plays here and nothing is drawn. Players gather in its lobby, it hosts a match for them,
// shows the results, and waits for the next ones, until somebody ends it.
class DedicatedServer final : public Component {
public:
    static constexpr int PortTaken = 2; // the program's exit code, also when the port is lost later

    explicit DedicatedServer(GameBootstrap& director);

    const ServerState& State() const { return state; }
    int StatusPort() const { return page.Port(); }

    void Start() override;

private:
    Task<> ServerRoutine();
    void Announce() const;
    void Listen();

    void EnterLobby();
    Task<bool> GatherRoom();   // false: nobody came, or another room has the server
    Task<bool> GatherPublic(); // false: back to the lobby
    Task<bool> StartMatch();
    Task<> RunMatch();
    Task<> ShowResults();
    Task<> LeaveMatch();

    bool AwaitsRoom(); // somebody here has one, and the server is not theirs yet
    int RoomPeers() const;
    void KickRoomPeers(const std::string& reason, std::string_view why);
    void Enter(ServerPhase phase, float countdown); // and tells everybody
    Task<> Wait();                                  // tells everybody how it stands, then half a second
    void BroadcastLobby();
    void OnServerQuitting();

    GameBootstrap& director;
    ServerState state;
    ServerApi api{state};
    StatusPage page;
    std::size_t rotationIndex = 0;        // of the public matches
    std::optional<double> roomPeersSince; // real time at which the first of them came
};
