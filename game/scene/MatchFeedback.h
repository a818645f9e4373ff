#pragma once

#include "engine/base/Ref.h"
#include "game/core/AbilityKind.h"

class CameraRig;
class NorbleBody;

// Camera shake, sound, vibration and screen effects for the events of a match, stronger for the local player. Creatures
// and the camera may be null.
namespace MatchFeedback {
void NorbleImpact(CameraRig* rig, const Ref<NorbleBody>& a, const Ref<NorbleBody>& b, float impact, bool burst,
                  bool involvesPlayer);
void WallImpact(CameraRig* rig, const Ref<NorbleBody>& norble, float impact, bool isPlayer);
void ShieldBlocked(CameraRig* rig, const Ref<NorbleBody>& holder, const Ref<NorbleBody>& attacker, bool involvesPlayer);
void Ability(CameraRig* rig, const Ref<NorbleBody>& body, AbilityKind kind, bool isPlayer);
void Eliminated(const Ref<NorbleBody>& norble, bool isPlayer);
void Fell(const Ref<NorbleBody>& norble, bool isPlayer);
} // namespace MatchFeedback
