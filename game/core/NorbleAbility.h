#pragma once

#include "engine/base/Math.h"
#include "game/core/AbilityKind.h"
#include "game/player/norbles/NorbleClasses.h"

#include <functional>

class NorbleBody;

// The special ability of one body: cooldown, duration, aim, and effects on others.
class NorbleAbility {
public:
    static constexpr float MeteorCharge = 0.28f; // seconds until the meteor launches

    NorbleAbility(NorbleBody& body, AbilityKind kind, const NorbleStats& stats);

    AbilityKind Kind;
    int Uses = 0; // how often the ability was used since the last Reset
    bool Silenced = false;
    std::function<void()> Launched; // called when the meteor has finished charging and launches

    const NorbleStats& Stats() const { return stats; }
    float Cooldown() const { return stats.AbilityCooldown; }
    float CooldownLeft() const { return cooldownLeft; }
    bool Ready() const { return cooldownLeft <= 0; }
    float CooldownFraction() const;
    bool Active() const { return activeLeft > 0; }
    float ActiveFraction() const;
    Vec2 AimDirection() const { return aimDir; }
    bool Charging() const { return chargeLeft > 0; }
    bool Intangible() const { return Kind == AbilityKind::WaterJet && Active(); }
    bool Shielded() const { return Kind == AbilityKind::PearlShield && Active() && shieldUp; }
    bool Iron() const { return Kind == AbilityKind::IronBody && Active(); }
    bool Rushing() const { return Kind == AbilityKind::GoldRush && Active(); }
    bool MeteorActive() const;
    bool StunImmune() const { return Rushing() || Iron(); }
    float PushMultiplier() const;
    float KnockbackTaken() const { return Iron() ? 0.2f : 1.0f; }

    bool TryActivate(Vec2 aim);
    void Tick(float dt);
    void Reset();  // for the start of a round: part of the cooldown still has to run
    void Cancel(); // ends the ability, but not its cooldown
    void Recharge() { cooldownLeft = 0; }
    void ApplyModifiers();
    // Lets a raised pearl shield absorb a hit and throw back the attacker. The attacker is null for a bounce wave.
    // Returns false if there is no shield.
    bool AbsorbHit(NorbleBody* attacker, Vec2 normalToSelf, float closing);
    Vec2 BlackHoleSpot() const;

    void NetApply(float cooldown, float active, bool shield, bool charging, Vec2 aim);
    void NetActivated(Vec2 aim);
    void NetLaunched();

private:
    void BounceWave();

    NorbleBody* body;
    NorbleStats stats;
    float chargeLeft = 0, cooldownLeft = 0, activeLeft = 0;
    bool shieldUp = false;
    Vec2 aimDir{0.0f, -1.0f};
};
