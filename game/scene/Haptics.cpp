#include "game/scene/Haptics.h"

#include "engine/base/Statics.h"

namespace {
Haptics::Output* output = nullptr;
const Statics::Entry reset{&Haptics::ResetStatics};
} // namespace

void Haptics::Attach(Output* given) { output = given; }
void Haptics::Play(Kind kind) {
    if (output) output->Play(kind);
}
void Haptics::ResetStatics() { output = nullptr; }
