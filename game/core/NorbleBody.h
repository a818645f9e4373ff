#pragma once

#include "engine/base/Event.h"
#include "engine/base/Math.h"
#include "engine/scene/Component.h"

#include <memory>
#include <string>
#include <string_view>

class NorbleAbility;
class NorbleRenderer;
class NorbleWorld;
struct NorbleClassDef;
struct NorbleStyle;

enum class NorbleState {
    Active,  // the body is on the ground and collides
    Falling, // the body drops into the water: no control, no contacts
    Gone,    // the body is out of play, and its object inactive
};

// The motion of a body at one moment, as a host sends it to its clients.
struct NorbleMotion {
    Vec2 Position{0.0f}, Velocity{0.0f}, Facing{0.0f};
    bool Dashing = false, Thin = false, Control = true, Celebrating = false;
    // Remaining seconds without contacts, remaining seconds of a stun, and seconds until the next dash.
    float Ghost = 0, Stun = 0, DashCooldown = 0;
};

// A creature that a player or a bot steers: a circle on the ground plane. It moves itself; the world resolves its
// collisions. Positions and velocities are vectors on the plane, in units and units per second.
class NorbleBody final : public Component {
public:
    static constexpr float FallDuration = 0.85f; // seconds from falling off the edge to being out of play

    NorbleBody();
    ~NorbleBody() override;

    float Radius = 0.9f, Mass = 1;
    float MaxSpeed = 5.4f, Acceleration = 30;
    // Rates at which the body slows down, per second; the second one above top speed.
    float Drag = 0.8f, OverspeedDrag = 2.2f;
    float ThinSpeedMultiplier = 0.55f;
    float StunControl = 0.15f; // share of the acceleration left while stunned
    float DashSpeed = 13, DashDuration = 0.16f, DashCooldown = 1.1f;
    std::string NameKey = "name.norble";
    bool IsPlayer = false; // whether the local player steers the body

    Vec2 Position{0.0f}, Velocity{0.0f};
    Vec2 MoveInput{0.0f}; // wanted direction and speed, written by the driver every frame; longer than 1 counts as 1
    bool WantsThin = false;
    Vec2 Facing{0.0f, -1.0f};
    bool ControlEnabled = true;
    bool Celebrating = false;
    bool FallBehind = false; // whether the body fell off the far side of the arena

    float SpeedScale = 1, AccelScale = 1, MassScale = 1; // factors set by the body's ability
    // Factors set by black holes and ink pools, in every physics sub-step.
    float ZoneSpeed = 1, ZoneAccel = 1, ZoneControl = 1;
    bool ZoneNoDash = false;
    float GameSpeedScale = 1, GameMassScale = 1; // factors set by the minigame
    int Team = -1;
    float GhostTimer = 0; // remaining seconds without contacts after a respawn
    bool NoCollide = false;

    const NorbleClassDef* Class = nullptr;
    int ClassLevel = 0;
    std::unique_ptr<NorbleAbility> Ability; // the special ability; null for bodies without a class
    NorbleWorld* World = nullptr;
    Ref<NorbleRenderer> Visual; // draws the body; null on a server, which draws nothing

    NorbleState State = NorbleState::Active;
    float DashTimer = 0, DashCooldownLeft = 0, StunTimer = 0, FallTime = 0;
    bool Puppet = false; // whether this body only copies the host's, as on a network client
    bool Remote = false; // whether a player on another device steers the body

    Event<NorbleBody&> FellIntoWater, FallStarted, Vanished;
    Event<Vec2> DashRequested, AbilityRequested; // raised by puppets to ask the host, which decides
    Event<NorbleBody&, Vec2> DashStarted, Respawned;
    Ref<NorbleBody> LastHitter;
    double LastHitTime = -100; // game time at which LastHitter hit this body, in seconds

    std::string DisplayName() const;
    bool Collides() const { return State == NorbleState::Active; }
    bool CanAct() const { return State == NorbleState::Active && ControlEnabled; }
    bool IsDashing() const { return DashTimer > 0; }
    bool DashReady() const { return DashCooldownLeft <= 0; }
    float DashCooldownFraction() const;
    bool IsThin() const { return WantsThin && CanAct() && !IsDashing(); }
    float EffectiveMass() const { return Mass * MassScale * GameMassScale; }
    bool Intangible() const;
    bool Shielded() const;
    bool Rushing() const;
    bool AbilityReady() const;

    void Setup(std::string nameKey, bool isPlayer, const NorbleStyle& style);
    void SetupHeadless(std::string nameKey);
    void ApplyClass(const NorbleClassDef* def, int level);

    bool TryDash(Vec2 direction);
    bool TryAbility(Vec2 aim);
    void StartDash(Vec2 direction, float speed, float duration);
    void EndDash() { DashTimer = 0; }
    void Stun(float duration);
    void ClearStun() { StunTimer = 0; }
    // Factor on the force with which this body hits the victim: above 1 when its class role beats the victim's.
    float CounterFactor(const NorbleBody& victim) const;

    void ResetAt(Vec2 position);
    void Respawn(Vec2 position, float ghostSeconds);
    void BeginFall();
    void Vanish();

    void Simulate(float dt);
    void SyncTransform();

    NorbleMotion NetMotion() const;

    // These are only for puppets, the copies of a remote host's bodies.
    void PuppetTick(float dt);
    void NetApplyMotion(const NorbleMotion& motion);
    void NetApplyState(NorbleState state);
    void NetDash(Vec2 direction);

private:
    bool Sink(float dt); // moves a falling body; true once it is out of play
};
