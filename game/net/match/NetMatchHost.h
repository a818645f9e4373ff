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

// Stands beside a match that runs as any other, and lets others take part: what they steer goes into their creatures,
// and what happens goes out to them. Who leaves is played on by a bot, or forfeits.
class NetMatchHost final : public Referable {
public:
    // The round of the match has begun. The clients get the setup at once.
    NetMatchHost(NetMatchSetup setup, Match& match, NorbleWorld& world, NetLink& link);
    ~NetMatchHost();

    bool ForfeitOnLeave = false;
    Event<NorbleBody&> BotTookOver, PlayerForfeited;

    const NetMatchSetup& Setup() const { return setup; }
    int RemoteCount() const { return static_cast<int>(players.size()); }
    std::map<std::uint64_t, NorbleBody*> PeerNorbles() const; // by client

    void ApplyInputs(float dt); // before bots and world
    void Tick(float dt);        // after the round
    void SendEnd();

private:
    struct RemotePlayer {
        NorbleBody* Body;
        Vec2 Move{0.0f};
        bool Thin = false;
        int LastInput = 0;
        float Silence = 0; // seconds since his last input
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
    float snapshotTimer = 0, stateTimer = 0; // seconds until the next one
    float holdTimer = NetProtocol::BuildWait;
    bool stateChanged = true;
};
