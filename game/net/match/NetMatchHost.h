#pragma once

#include "engine/base/Event.h"
#include "game/net/NetCodec.h"
#include "game/net/match/NetMatchSetup.h"
#include "game/net/match/NetProtocol.h"

#include <map>

class AbilityZone;
class Match;
class NetLink;
class Obstacle;

// Lets remote players take part in a match that runs on this device. Clients send only what their players want: where
// to go, and when to dash or to use the ability. What happens is decided here and sent to them. When a player leaves, a
// bot takes over or the player forfeits.
class NetMatchHost final : public Referable {
public:
    // Create this after the round has begun. It sends the setup to the clients at once.
    NetMatchHost(NetMatchSetup setup, Match& match, NorbleWorld& world, NetLink& link);
    ~NetMatchHost();

    bool ForfeitOnLeave = false;
    Event<NorbleBody&> BotTookOver, PlayerForfeited;

    const NetMatchSetup& Setup() const { return setup; }
    int RemoteCount() const { return static_cast<int>(players.size()); }
    std::map<std::uint64_t, NorbleBody*> PeerNorbles() const; // creatures of remote players, by client id

    void ApplyInputs(float dt); // applies the clients' input; call this before bots and world are updated
    void Tick(float dt);        // sends snapshots and states; call this after the round's own Tick
    void SendEnd();

private:
    struct RemotePlayer {
        NorbleBody* Body;
        Vec2 Move{0.0f};
        bool Thin = false;
        int LastInput = 0;
        float Silence = 0; // seconds since the client's last input
        bool Ready = false;
    };

    void ListenToRound();
    void ListenToWorld(NorbleWorld& world);
    void ListenToBodies();
    void ListenToClients();
    RemotePlayer* Find(std::uint64_t client);
    void Act(RemotePlayer& player, const NetAct& act);
    void TakeOver(std::uint64_t client);
    void ReleaseCountdown(float dt);

    template <class Happening> void Tell(const Happening& happening) {
        BeginEvent(Happening::Kind);
        NetRecord::Write(writer, happening);
        SendEvent();
    }
    void BeginEvent(NetProtocol::Ev kind);
    void SendEvent();
    void TellEnding();
    void TellAbility(NorbleBody& body, AbilityKind kind);
    void TellZone(const AbilityZone& zone);
    void TellObstacleImpact(const NorbleBody& body, const Obstacle& obstacle, float impact);
    void SendSnapshot();
    void SendRoundState();
    int IndexOf(const NorbleBody* body) const;

    NetMatchSetup setup;
    Match* match;
    NetLink* link;
    const NorbleWorld* world;
    std::map<std::uint64_t, RemotePlayer> players;
    NetWriter writer{1024};
    NetSnapshot snapshot;
    float snapshotTimer = 0, stateTimer = 0; // seconds until the next snapshot and the next state are sent
    float holdTimer = NetProtocol::BuildWait;
    bool stateChanged = true;
};
