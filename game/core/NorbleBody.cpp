#include "game/core/NorbleBody.h"

#include "engine/scene/SceneObject.h"
#include "game/core/AbilityFx.h"
#include "game/core/NorbleAbility.h"
#include "game/core/NorbleAbilityView.h"
#include "game/core/Plane.h"
#include "game/look/NorbleRenderer.h"
#include "game/player/progress/PlayerStats.h"
#include "game/player/progress/Progression.h"
#include "game/scene/Ground.h"
#include "game/ui/text/Loc.h"

#include <algorithm>
#include <cmath>

namespace {
constexpr float RespawnDropHeight = 6;

void Shrink(float& timer, float dt) {
    if (timer > 0) timer -= dt;
}
} // namespace

using Plane::LengthSquared;

NorbleBody::NorbleBody() = default;
NorbleBody::~NorbleBody() = default;

std::string NorbleBody::DisplayName() const { return Loc::Get(NameKey); }

float NorbleBody::DashCooldownFraction() const {
    return DashCooldown > 0 ? Clamp01(DashCooldownLeft / DashCooldown) : 0.0f;
}
bool NorbleBody::Intangible() const { return GhostTimer > 0 || NoCollide || (Ability && Ability->Intangible()); }
bool NorbleBody::Shielded() const { return Ability && Ability->Shielded(); }
bool NorbleBody::Rushing() const { return Ability && Ability->Rushing(); }
bool NorbleBody::AbilityReady() const { return Ability && Ability->Ready(); }

void NorbleBody::Setup(std::string nameKey, bool isPlayer, const NorbleStyle& style) {
    NameKey = std::move(nameKey);
    IsPlayer = isPlayer;
    Position = Ground::ToPlane(Object().WorldPosition());
    NorbleRenderer& look = Object().Add<NorbleRenderer>();
    Visual = look;
    look.Init(*this, style);
}

void NorbleBody::SetupHeadless(std::string nameKey) {
    NameKey = std::move(nameKey);
    Position = Vec2(0.0f);
}

void NorbleBody::ApplyClass(const NorbleClassDef* def, int level) {
    if (!def) return;
    Class = def;
    ClassLevel = std::max(level, 1);
    const NorbleStats stats = NorbleClasses::StatsFor(*def, ClassLevel);
    MaxSpeed = stats.MaxSpeed;
    Acceleration = stats.Acceleration;
    Mass = stats.Mass;
    DashSpeed = stats.DashSpeed;
    DashCooldown = stats.DashCooldown;
    Ability = std::make_unique<NorbleAbility>(*this, def->Ability, stats);
    // Needed even if the body isn't drawn: servers tell their players about the launch.
    if (def->Ability == AbilityKind::Meteor) Ability->Launched = [this] { AbilityFx::MeteorLaunch(*this); };
    if (Visual) Object().GetOrAdd<NorbleAbilityView>().Bind(*this);
}

bool NorbleBody::TryDash(Vec2 direction) {
    if (!CanAct() || DashCooldownLeft > 0 || LengthSquared(direction) < 0.0001f) return false;
    if (Puppet) {
        DashRequested(glm::normalize(direction));
        return false;
    }
    if (ZoneNoDash || (Ability && (Ability->Intangible() || Ability->Rushing()))) return false;
    DashCooldownLeft = DashCooldown;
    StartDash(direction, DashSpeed, DashDuration);
    if (IsPlayer) Progression::Count(Stat::Dashes);
    return true;
}

void NorbleBody::StartDash(Vec2 direction, float speed, float duration) {
    if (LengthSquared(direction) < 0.0001f) return;
    Facing = glm::normalize(direction);
    DashTimer = duration;
    Velocity = Facing * speed;
    if (Visual) Visual->OnDash(Facing);
    DashStarted(*this, Facing);
}

bool NorbleBody::TryAbility(Vec2 aim) {
    if (!Ability) return false;
    if (!Puppet) return Ability->TryActivate(aim);
    if (Ability->Ready() && CanAct()) AbilityRequested(LengthSquared(aim) > 0.0001f ? glm::normalize(aim) : Facing);
    return false;
}

void NorbleBody::Stun(float duration) {
    if (Ability && Ability->StunImmune()) return;
    StunTimer = std::max(StunTimer, duration);
}

float NorbleBody::CounterFactor(const NorbleBody& victim) const {
    if (!Class || !victim.Class) return 1;
    return NorbleClasses::Config().CounterFactor(Class->Role, victim.Class->Role);
}

void NorbleBody::Simulate(float dt) {
    if (State == NorbleState::Gone) return;
    if (State == NorbleState::Falling) {
        if (!Sink(dt)) return;
        FellIntoWater(*this);
        Object().SetActive(false);
        return;
    }

    Shrink(DashCooldownLeft, dt);
    Shrink(GhostTimer, dt);
    Shrink(StunTimer, dt);
    if (Ability) Ability->Tick(dt);

    const bool dashing = DashTimer > 0; // read before the timer runs down: the last frame of a dash still slides
    if (dashing) DashTimer -= dt;

    const float cap = MaxSpeed * (IsThin() ? ThinSpeedMultiplier : 1) * SpeedScale * ZoneSpeed * GameSpeedScale;
    Vec2 input = CanAct() ? Plane::AtMostUnit(MoveInput) : Vec2(0.0f);
    if (Rushing() && CanAct()) input = Ability->AimDirection();

    const float control = dashing ? 0 : (StunTimer > 0 ? StunControl : 1) * ZoneControl;
    Velocity = Plane::MoveToward(Velocity, input * cap, control * Acceleration * AccelScale * ZoneAccel * dt);

    const float speed = glm::length(Velocity);
    const float drag = dashing ? 0.3f : speed > cap + 0.1f ? OverspeedDrag : Drag;
    Velocity *= 1 / (1 + drag * dt);
    Position += Velocity * dt;

    if (LengthSquared(input) > 0.01f)
        Facing = Plane::TurnToward(Facing, glm::normalize(input), 1 - std::exp(-14 * dt));
    else if (speed > 1)
        Facing = Plane::TurnToward(Facing, Velocity / speed, 1 - std::exp(-4 * dt));
}

bool NorbleBody::Sink(float dt) {
    Velocity *= 1 / (1 + 4 * dt);
    FallTime += dt;
    Position += Velocity * dt;
    if (FallTime < FallDuration) return false;
    State = NorbleState::Gone;
    if (Visual) Visual->OnFallComplete();
    return true;
}

void NorbleBody::SyncTransform() { Object().SetWorldPosition(Ground::ToWorld(Position)); }

void NorbleBody::ResetAt(Vec2 position) {
    Object().SetActive(true);
    State = NorbleState::Active;
    Position = position;
    Velocity = MoveInput = Vec2(0.0f);
    WantsThin = Celebrating = FallBehind = false;
    StunTimer = FallTime = DashTimer = DashCooldownLeft = GhostTimer = 0;
    ZoneSpeed = ZoneAccel = ZoneControl = 1;
    ZoneNoDash = NoCollide = false;
    GameSpeedScale = GameMassScale = 1;
    if (Ability) Ability->Reset();
    Facing = LengthSquared(position) > 0.01f ? -glm::normalize(position) : Vec2(0, -1);
    SyncTransform();
    if (Visual) Visual->ResetVisual();
}

void NorbleBody::Respawn(Vec2 position, float ghostSeconds) {
    ResetAt(position);
    GhostTimer = ghostSeconds;
    if (Visual) Visual->DropIn(RespawnDropHeight);
    Respawned(*this, position);
}

void NorbleBody::BeginFall() {
    if (State != NorbleState::Active) return;
    FallTime = 0;
    State = NorbleState::Falling;
    DashTimer = 0;
    WantsThin = false;
    MoveInput = Vec2(0.0f);
    if (Ability) Ability->Cancel();
    if (Visual) Visual->OnFallStart();
    FallStarted(*this);
}

void NorbleBody::Vanish() {
    if (State == NorbleState::Gone) return;
    if (Ability) Ability->Cancel();
    if (Visual) Visual->Explode();
    State = NorbleState::Gone;
    MoveInput = Velocity = Vec2(0.0f);
    DashTimer = 0;
    Object().SetActive(false);
    Vanished(*this);
}

void NorbleBody::PuppetTick(float dt) {
    if (State == NorbleState::Active) {
        Shrink(DashTimer, dt);
        Shrink(GhostTimer, dt);
        Shrink(StunTimer, dt);
        Shrink(DashCooldownLeft, dt);
    } else if (State == NorbleState::Falling) {
        if (Sink(dt)) Object().SetActive(false);
    }
}

NorbleMotion NorbleBody::NetMotion() const {
    return {.Position = Position,
            .Velocity = Velocity,
            .Facing = Facing,
            .Dashing = IsDashing(),
            .Thin = WantsThin,
            .Control = ControlEnabled,
            .Celebrating = Celebrating,
            .Ghost = GhostTimer,
            .Stun = StunTimer,
            .DashCooldown = DashCooldownLeft};
}

void NorbleBody::NetApplyMotion(const NorbleMotion& motion) {
    Position = motion.Position;
    Velocity = motion.Velocity;
    if (LengthSquared(motion.Facing) > 0.0001f) Facing = glm::normalize(motion.Facing);
    DashTimer = motion.Dashing ? std::max(DashTimer, 0.05f) : 0;
    WantsThin = motion.Thin;
    ControlEnabled = motion.Control;
    Celebrating = motion.Celebrating;
    GhostTimer = motion.Ghost;
    StunTimer = motion.Stun;
    DashCooldownLeft = motion.DashCooldown;
}

void NorbleBody::NetApplyState(NorbleState state) {
    if (state == State) return;
    if (state == NorbleState::Falling) {
        if (State == NorbleState::Active) return BeginFall();
        Object().SetActive(true);
        State = NorbleState::Falling;
        FallTime = 0;
    } else if (state == NorbleState::Gone) {
        const bool wasFalling = State == NorbleState::Falling;
        State = NorbleState::Gone;
        if (wasFalling && Visual) Visual->OnFallComplete();
        Object().SetActive(false);
    } else {
        Object().SetActive(true);
        State = NorbleState::Active;
        FallTime = 0;
    }
}

void NorbleBody::NetDash(Vec2 direction) {
    if (LengthSquared(direction) < 0.0001f) return;
    Facing = glm::normalize(direction);
    DashTimer = std::max(DashTimer, DashDuration);
    DashCooldownLeft = DashCooldown;
    if (Visual) Visual->OnDash(Facing);
}
