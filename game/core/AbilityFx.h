#pragma once

#include "engine/base/Event.h"
#include "engine/base/Math.h"
#include "game/core/AbilityKind.h"

class AbilityZone;
class NorbleAbility;
class NorbleBody;

// How abilities show. Only what bodies with a look do is shown.
namespace AbilityFx {
struct Output {
    virtual ~Output() = default;
    virtual void OnActivate(NorbleBody& body, NorbleAbility& ability) = 0;
    virtual void OnHit(NorbleBody& attacker, NorbleBody& victim, Vec3 point, float impact) = 0;
    virtual void ShieldPop(NorbleBody& holder, NorbleBody* attacker) = 0;
    virtual void SpawnZone(AbilityZone& zone) = 0;
};
void Attach(Output* output);

// Any body used its ability, seen or not.
extern Event<NorbleBody&, AbilityKind> Activated;

void OnActivate(NorbleBody& body, NorbleAbility& ability);
void OnHit(NorbleBody& attacker, NorbleBody& victim, Vec3 point, float impact);
void ShieldPop(NorbleBody& holder, NorbleBody* attacker);
void SpawnZone(AbilityZone& zone);
void ResetStatics();
} // namespace AbilityFx
