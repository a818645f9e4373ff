#include "game/core/AbilityFx.h"

#include "engine/base/Statics.h"
#include "game/core/NorbleAbility.h"
#include "game/core/NorbleBody.h"
#include "game/look/NorbleRenderer.h"

namespace {
AbilityFx::Output* output = nullptr;
const Statics::Entry reset{&AbilityFx::ResetStatics};
} // namespace

Event<NorbleBody&, AbilityKind> AbilityFx::Activated;

void AbilityFx::Attach(Output* given) { output = given; }

void AbilityFx::OnActivate(NorbleBody& body, NorbleAbility& ability) {
    if (output && body.Visual) output->OnActivate(body, ability);
    Activated(body, ability.Kind);
}
void AbilityFx::OnHit(NorbleBody& attacker, NorbleBody& victim, Vec3 point, float impact) {
    if (output) output->OnHit(attacker, victim, point, impact);
}
void AbilityFx::ShieldPop(NorbleBody& holder, NorbleBody* attacker) {
    if (output && holder.Visual) output->ShieldPop(holder, attacker);
}
void AbilityFx::SpawnZone(AbilityZone& zone) {
    if (output) output->SpawnZone(zone);
}

void AbilityFx::ResetStatics() {
    output = nullptr;
    Activated.Clear();
}
