#include "game/scene/Sfx.h"

#include "engine/base/Random.h"
#include "engine/base/Statics.h"

#include <cmath>

namespace {
Sfx::Output* output = nullptr;
const Statics::Entry reset{&Sfx::ResetStatics};
} // namespace

void Sfx::Attach(Output* given) { output = given; }

void Sfx::Play(SfxId id, float volume, float pitch) {
    if (output) output->Play(id, volume, pitch);
}
void Sfx::PlayAt(SfxId id, Vec3 place, float volume, float pitch) {
    if (output) output->PlayAt(id, place, volume, pitch);
}
float Sfx::Vary(float cents) { return std::exp2(Random::Range(-cents, cents) / 1200); }

void Sfx::ResetStatics() { output = nullptr; }
