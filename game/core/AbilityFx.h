#pragma once

#include "engine/base/Color.h"
#include "engine/base/Event.h"
#include "engine/base/Math.h"
#include "game/core/AbilityKind.h"

class AbilityZone;
class NorbleAbility;
class NorbleBody;

// How the moments of abilities show. Only what bodies with a look do is shown, and nothing here changes the match.
namespace AbilityFx {
// Any body used its ability, seen or not. A meteor tells twice: when it charges and when it launches.
extern Event<NorbleBody&, AbilityKind> Activated;

void OnActivate(NorbleBody& body, NorbleAbility& ability);
void MeteorLaunch(NorbleBody& body);
// A gold rush or a meteor hits someone. The hit may have stopped the meteor already.
void OnHit(NorbleBody& hitter, bool wasMeteor, Vec3 contact);
// A pearl shield took a hit; no attacker for a wave.
void ShieldPop(NorbleBody& holder, NorbleBody* attacker);
void SpawnZone(AbilityZone& zone);

// The middle of a body at a share of its height.
Vec3 Center(const NorbleBody& body, float heightShare);
Color Glow(Color color, float intensity, float alpha);
Color Ink(Color accent);
void ResetStatics();
} // namespace AbilityFx
