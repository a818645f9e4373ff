#pragma once

#include "engine/base/Ref.h"
#include "game/net/NetCodec.h"
#include "game/net/match/NetMatchSetup.h"
#include "game/net/match/NetProtocol.h"

class Match;
class NetLink;
class NorbleWorld;
class Pushable;

namespace NetEvents {
struct Ending;
struct Hit;
struct Impact;
struct Zone;
} // namespace NetEvents

// Makes a match follow its host: creatures glide to where the host saw them last, and what happens there is shown here.
// What this device's player wants goes to the host.
class NetMatchClient final : public Referable {
public:
    // The round of the match has begun, as a replica. The host hears at once that this device is ready.
    NetMatchClient(NetMatchSetup setup, Match& match, NorbleWorld& world, NetLink& link);
    ~NetMatchClient();

    const NetMatchSetup& Setup() const { return setup; }
    float SinceState() const { return sinceState; } // seconds since the host's last word of the round

    void Tick(float dt); // before the round
    void SendLeave();

private:
    struct Target { // where the host saw something last
        Vec2 Position{0.0f}, Velocity{0.0f}, Facing{0.0f};
        float Age = 0; // seconds
        bool Valid = false;
        float SinceEvent = 99; // seconds since it was told to fall, vanish or come back
    };

    NorbleBody* Norble(int seat) const;
    NorbleBody* Player() const;
    CameraRig* Rig() const;
    void Follow(Target& target, Vec2& position, Vec2& velocity, float dt, float rate) const;

    void ReadSnapshot(NetReader& message);
    void ApplyBody(std::size_t seat, const NetSnapshot::Body& told);
    void ApplyProp(std::size_t index, const NetSnapshot::Prop& told);
    void ReadRound(NetReader& message);

    void SendInput(float dt);
    void SendAct(NetProtocol::ActKind kind, Vec2 aim);

    // NetMatchClientEvents.cpp
    void ReadEvent(NetReader& message);
    void PlayLoss(NetProtocol::Ev kind, NetReader& message);
    void PlayMove(NetProtocol::Ev kind, NetReader& message);
    void PlayContact(NetProtocol::Ev kind, NetReader& message);
    void Play(const NetEvents::Ending& ending);
    void Play(const NetEvents::Zone& zone);
    void Play(const NetEvents::Impact& impact) const;
    void Play(const NetEvents::Hit& hit) const;
    bool IsPlayer(int seat) const;

    NetMatchSetup setup;
    Match* match;
    NorbleWorld* world;
    NetLink* link;
    std::vector<Target> targets, propTargets;
    NetWriter writer{64};
    int lastSnapshot = 0, inputNumber = 0;
    float inputTimer = 0; // seconds until an unchanged input is repeated
    Vec2 lastMove{0.0f};
    bool lastThin = false;
    bool asksToDash = false; // until the host lets him
    float sinceState = 99;
    bool missesStates = false; // the log tells it once
};
