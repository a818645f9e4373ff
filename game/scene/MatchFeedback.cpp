#include "game/scene/MatchFeedback.h"

#include "engine/base/Statics.h"

namespace {
MatchFeedback::Output* output = nullptr;
const Statics::Entry reset{&MatchFeedback::ResetStatics};
} // namespace

void MatchFeedback::Attach(Output* given) { output = given; }

void MatchFeedback::NorbleImpact(CameraRig* rig, NorbleBody& a, NorbleBody& b, float impact, bool burst, bool player) {
    if (output) output->NorbleImpact(rig, a, b, impact, burst, player);
}
void MatchFeedback::WallImpact(CameraRig* rig, NorbleBody& body, float impact, bool player) {
    if (output) output->WallImpact(rig, body, impact, player);
}
void MatchFeedback::ShieldBlocked(CameraRig* rig, NorbleBody& holder, NorbleBody& attacker, bool player) {
    if (output) output->ShieldBlocked(rig, holder, attacker, player);
}
void MatchFeedback::Ability(CameraRig* rig, NorbleBody& body, AbilityKind kind, bool player) {
    if (output) output->Ability(rig, body, kind, player);
}
void MatchFeedback::Eliminated(NorbleBody& body, bool player) {
    if (output) output->Eliminated(body, player);
}
void MatchFeedback::Fell(NorbleBody& body, bool player) {
    if (output) output->Fell(body, player);
}

void MatchFeedback::ResetStatics() { output = nullptr; }
