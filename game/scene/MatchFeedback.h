#pragma once

#include "game/core/AbilityKind.h"

class CameraRig;
class NorbleBody;

// What a match event looks, sounds and feels like.
namespace MatchFeedback {
struct Output {
    virtual ~Output() = default;
    virtual void NorbleImpact(CameraRig* rig, NorbleBody& a, NorbleBody& b, float impact, bool burst, bool player) = 0;
    virtual void WallImpact(CameraRig* rig, NorbleBody& body, float impact, bool player) = 0;
    virtual void ShieldBlocked(CameraRig* rig, NorbleBody& holder, NorbleBody& attacker, bool player) = 0;
    virtual void Ability(CameraRig* rig, NorbleBody& body, AbilityKind kind, bool player) = 0;
    virtual void Eliminated(NorbleBody& body, bool player) = 0;
    virtual void Fell(NorbleBody& body, bool player) = 0;
};
void Attach(Output* output);

void NorbleImpact(CameraRig* rig, NorbleBody& a, NorbleBody& b, float impact, bool burst, bool player);
void WallImpact(CameraRig* rig, NorbleBody& body, float impact, bool player);
void ShieldBlocked(CameraRig* rig, NorbleBody& holder, NorbleBody& attacker, bool player);
void Ability(CameraRig* rig, NorbleBody& body, AbilityKind kind, bool player);
void Eliminated(NorbleBody& body, bool player);
void Fell(NorbleBody& body, bool player);
void ResetStatics();
} // namespace MatchFeedback
