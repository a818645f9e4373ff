#include "game/core/NorbleAbility.h"

#include "engine/base/Random.h"
#include "game/core/AbilityFx.h"
#include "game/core/AbilityZone.h"
#include "game/core/NorbleBody.h"
#include "game/core/NorbleWorld.h"
#include "game/core/Plane.h"
#include "game/look/NorbleRenderer.h"
#include "game/player/progress/PlayerStats.h"
#include "game/player/progress/Progression.h"

#include <algorithm>
#include <cmath>

using Plane::LengthSquared;

NorbleAbility::NorbleAbility(NorbleBody& owner, AbilityKind kind, const NorbleStats& given)
    : Kind(kind), body(&owner), stats(given) {}

float NorbleAbility::CooldownFraction() const {
    return stats.AbilityCooldown > 0 ? Clamp01(cooldownLeft / stats.AbilityCooldown) : 0.0f;
}
float NorbleAbility::ActiveFraction() const {
    return stats.AbilityDuration > 0 ? Clamp01(activeLeft / stats.AbilityDuration) : 0.0f;
}
bool NorbleAbility::MeteorActive() const { return Kind == AbilityKind::Meteor && Active() && body->IsDashing(); }
float NorbleAbility::PushMultiplier() const { return Rushing() ? 1.5f : MeteorActive() ? stats.AbilityExtra : 1.0f; }

bool NorbleAbility::TryActivate(Vec2 aim) {
    if (cooldownLeft > 0 || !body->CanAct() || Silenced) return false;
    if (LengthSquared(aim) < 0.01f) aim = LengthSquared(body->MoveInput) > 0.01f ? body->MoveInput : body->Facing;
    aimDir = LengthSquared(aim) > 0.0001f ? glm::normalize(aim) : Vec2(0, -1);

    const auto addZone = [this](Vec2 center) {
        if (body->World)
            body->World->AddZone(std::make_unique<AbilityZone>(Kind, body, center, stats.AbilityRadius,
                                                               stats.AbilityPower, stats.AbilityExtra,
                                                               stats.AbilityDuration));
    };
    switch (Kind) {
    case AbilityKind::BounceWave:
        BounceWave();
        break;
    case AbilityKind::BlackHole:
        addZone(BlackHoleSpot());
        break;
    case AbilityKind::InkPool:
        addZone(body->Position);
        break;
    case AbilityKind::IronBody:
        activeLeft = stats.AbilityDuration;
        body->ClearStun();
        break;
    case AbilityKind::PearlShield:
        shieldUp = true;
        activeLeft = stats.AbilityDuration;
        break;
    case AbilityKind::Meteor:
        chargeLeft = MeteorCharge;
        activeLeft = stats.AbilityDuration + MeteorCharge + 0.05f;
        body->ClearStun();
        break;
    case AbilityKind::GoldRush:
        activeLeft = stats.AbilityDuration;
        body->ClearStun();
        body->Velocity = aimDir * std::max(glm::length(body->Velocity), body->MaxSpeed * stats.AbilityPower * 0.8f);
        break;
    case AbilityKind::WaterJet:
        activeLeft = stats.AbilityDuration;
        body->ClearStun();
        body->StartDash(aimDir, stats.AbilityPower, stats.AbilityDuration);
        break;
    }
    cooldownLeft = stats.AbilityCooldown;
    ++Uses;
    if (body->IsPlayer) Progression::Count(Stat::Abilities);
    ApplyModifiers();
    AbilityFx::OnActivate(*body, *this);
    return true;
}

void NorbleAbility::BounceWave() {
    if (body->World) {
        const float rim = body->Radius;
        for (NorbleBody* other : body->World->Norbles) {
            if (other == body || !other->Collides() || other->Intangible()) continue;
            const Vec2 way = other->Position - body->Position;
            const float distance = glm::length(way);
            if (distance > stats.AbilityRadius + 0.5f * other->Radius) continue;
            const Vec2 outward = distance > 0.01f ? way / distance : Normalized(Random::InCircle());
            NorbleAbility* theirs = other->Ability.get();
            if (theirs && theirs->AbsorbHit(nullptr, -outward, 0)) continue;

            const float reached = Clamp01((distance - rim) / std::max(stats.AbilityRadius - rim, 0.1f));
            const float iron = theirs && theirs->Iron() ? 0.5f : 1.0f;
            other->EndDash();
            if (theirs && theirs->Rushing()) theirs->Cancel();
            const float impulse = stats.AbilityPower * (1 - 0.65f * reached) * iron * body->CounterFactor(*other);
            other->Velocity += outward * impulse;
            other->Stun(stats.AbilityExtra);
            if (other->Visual) other->Visual->OnBump(-outward, impulse, false);
        }
    }
    body->Velocity *= 0.4f;
}

Vec2 NorbleAbility::BlackHoleSpot() const {
    const float ahead = stats.AbilityExtra;
    Vec2 spot = body->Position + aimDir * ahead;
    if (!body->World) return spot;
    float best = 1e30f;
    for (const NorbleBody* other : body->World->Norbles) {
        if (other == body || !other->Collides()) continue;
        const Vec2 way = other->Position - body->Position;
        const float distance = glm::length(way);
        if (distance > ahead + stats.AbilityRadius || distance < 0.01f) continue;
        const float inLine = glm::dot(way / distance, aimDir);
        if (inLine < 0.5f) continue; // skip bodies more than 60 degrees off the aim
        const float score = distance * (2 - inLine);
        if (score >= best) continue;
        best = score;
        spot = other->Position + way / distance * (stats.AbilityRadius * 0.6f);
    }
    return spot;
}

void NorbleAbility::Tick(float dt) {
    if (cooldownLeft > 0) cooldownLeft -= dt;

    const Vec2 steering = body->MoveInput;
    const bool steered = LengthSquared(steering) > 0.04f;
    if (chargeLeft > 0) {
        if (steered) aimDir = Plane::TurnToward(aimDir, glm::normalize(steering), 1 - std::exp(-10 * dt));
        body->Velocity *= 1 / (1 + 12 * dt);
        chargeLeft -= dt;
        if (chargeLeft <= 0) {
            chargeLeft = 0;
            if (body->CanAct()) {
                body->StartDash(aimDir, body->DashSpeed * stats.AbilityPower, stats.AbilityDuration);
                if (Launched) Launched();
            } else {
                activeLeft = 0; // the body can't act, so the launch fails
            }
        }
    }
    if (activeLeft > 0) {
        activeLeft -= dt;
        if (activeLeft <= 0) {
            activeLeft = 0;
            shieldUp = false;
            if (Kind == AbilityKind::WaterJet) body->EndDash();
        }
    }
    if (Rushing()) {
        const Vec2 target = steered                                ? glm::normalize(steering)
                            : LengthSquared(body->Velocity) > 0.1f ? glm::normalize(body->Velocity)
                                                                   : aimDir;
        aimDir = Plane::TurnToward(aimDir, target, 1 - std::exp(-14 * dt));
    }
    ApplyModifiers();
}

void NorbleAbility::ApplyModifiers() {
    body->MassScale = body->SpeedScale = body->AccelScale = 1;
    if (Charging()) {
        body->SpeedScale = 0.1f;
    } else if (Rushing()) {
        body->AccelScale = 1.6f;
        body->SpeedScale = stats.AbilityPower;
        body->MassScale = stats.AbilityExtra;
    } else if (Iron()) {
        body->MassScale = stats.AbilityPower;
        body->SpeedScale = stats.AbilityExtra;
    }
}

void NorbleAbility::Reset() {
    activeLeft = chargeLeft = 0;
    shieldUp = false;
    Uses = 0;
    cooldownLeft = stats.AbilityCooldown * NorbleClasses::Config().AbilityStartCooldown;
    ApplyModifiers();
}

void NorbleAbility::Cancel() {
    activeLeft = chargeLeft = 0;
    shieldUp = false;
    ApplyModifiers();
}

bool NorbleAbility::AbsorbHit(NorbleBody* attacker, Vec2 normalToSelf, float closing) {
    if (!Shielded()) return false;
    shieldUp = false;
    activeLeft = 0;
    if (attacker) {
        attacker->EndDash();
        attacker->Velocity = -normalToSelf * std::max(stats.AbilityPower * closing, 5.0f);
        attacker->Stun(stats.AbilityExtra);
    }
    AbilityFx::ShieldPop(*body, attacker);
    return true;
}

void NorbleAbility::NetApply(float cooldown, float active, bool shield, bool charging, Vec2 aim) {
    cooldownLeft = cooldown;
    activeLeft = active;
    shieldUp = shield;
    chargeLeft = charging ? std::max(chargeLeft > 0 ? chargeLeft : MeteorCharge, 0.01f) : 0;
    if (LengthSquared(aim) > 0.0001f) aimDir = glm::normalize(aim);
    ApplyModifiers();
}

void NorbleAbility::NetActivated(Vec2 aim) {
    aimDir = LengthSquared(aim) > 0.0001f ? glm::normalize(aim) : body->Facing;
    cooldownLeft = stats.AbilityCooldown;
    ++Uses;
    switch (Kind) {
    case AbilityKind::IronBody:
    case AbilityKind::PearlShield:
    case AbilityKind::GoldRush:
    case AbilityKind::WaterJet:
        activeLeft = stats.AbilityDuration;
        shieldUp = Kind == AbilityKind::PearlShield;
        break;
    case AbilityKind::Meteor:
        chargeLeft = MeteorCharge;
        activeLeft = stats.AbilityDuration + MeteorCharge + 0.05f;
        break;
    case AbilityKind::BounceWave:
    case AbilityKind::BlackHole:
    case AbilityKind::InkPool:
        break;
    }
    ApplyModifiers();
    AbilityFx::OnActivate(*body, *this);
}

void NorbleAbility::NetLaunched() {
    chargeLeft = 0;
    if (Launched) Launched();
}
