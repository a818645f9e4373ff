#pragma once

#include "engine/base/Color.h"
#include "engine/base/Event.h"
#include "engine/base/Math.h"
#include "game/core/AbilityKind.h"

class AbilityZone;
class NorbleAbility;
class NorbleBody;

// Visual effects of abilities. They have no influence on the match, and bodies that aren't drawn don't show them.
namespace AbilityFx {
// Raised whenever a body uses its ability, even if the body isn't drawn. A meteor raises it twice: when it charges and
// when it launches.
extern Event<NorbleBody&, AbilityKind> Activated;

void OnActivate(NorbleBody& body, NorbleAbility& ability);
void MeteorLaunch(NorbleBody& body);
// The hitter rammed someone with a gold rush or a meteor. The hit may already have ended the meteor, so wasMeteor
// tells.
void OnHit(NorbleBody& hitter, bool wasMeteor, Vec3 contact);
// A pearl shield bursts because of a hit. The attacker is null if it was a bounce wave.
void ShieldPop(NorbleBody& holder, NorbleBody* attacker);
void SpawnZone(AbilityZone& zone);

// The position above the centre of the body, at this fraction of its height.
Vec3 Center(const NorbleBody& body, float heightShare);
Color Glow(Color color, float intensity, float alpha);
Color Ink(Color accent);
void ResetStatics();
} // namespace AbilityFx
