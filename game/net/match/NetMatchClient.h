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

// Makes a match follow its remote host. Creatures move smoothly to where the host last saw them, and events from the
// host are shown here. The local player's input is sent to the host.
class NetMatchClient final : public Referable {
public:
    // Create this after the round has begun; it turns the round into a replica. It tells the host at once that this
    // device is ready.
    NetMatchClient(NetMatchSetup setup, Match& match, NorbleWorld& world, NetLink& link);
    ~NetMatchClient();

    const NetMatchSetup& Setup() const { return setup; }
    float SinceState() const { return sinceState; } // seconds since the host last sent the state of the round

    void Tick(float dt); // call this before the round's own Tick
    void SendLeave();

private:
    struct Target { // the last state of something, as sent by the host
        Vec2 Position{0.0f}, Velocity{0.0f}, Facing{0.0f};
        float Age = 0; // seconds since this state was received
        bool Valid = false;
        float SinceEvent = 99; // seconds since an event made it fall, vanish or respawn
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

    // Implemented in NetMatchClientEvents.cpp.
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
    float inputTimer = 0; // seconds until the input is sent again even if it didn't change
    Vec2 lastMove{0.0f};
    bool lastThin = false;
    bool asksToDash = false; // the player wants to dash and waits for the host's answer
    float sinceState = 99;
    bool missesStates = false; // a state couldn't be read; logged only once
};
