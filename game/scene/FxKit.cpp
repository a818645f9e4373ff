#include "game/scene/FxKit.h"

#include "engine/base/Statics.h"

namespace {
FxKit::Output* output = nullptr;
const Statics::Entry reset{&FxKit::ResetStatics};
} // namespace

void FxKit::Attach(Output* given) { output = given; }
bool FxKit::Ready() { return output != nullptr; }

void FxKit::Drop(Vec3 position, Vec3 velocity, float size, float life, Color color) {
    if (output) output->Drop(position, velocity, size, life, color);
}
void FxKit::Spark(Vec3 position, Vec3 velocity, float size, float life, Color color) {
    if (output) output->Spark(position, velocity, size, life, color);
}
void FxKit::Puff(Vec3 position, Vec3 velocity, float size, float life, Color color) {
    if (output) output->Puff(position, velocity, size, life, color);
}
void FxKit::Impact(Vec3 position, Vec3 normal, Color a, Color b, float strength) {
    if (output) output->Impact(position, normal, a, b, strength);
}
void FxKit::Splash(Vec3 position, float strength, Color tint) {
    if (output) output->Splash(position, strength, tint);
}
void FxKit::DashBurst(Vec3 position, Vec3 direction, Color color) {
    if (output) output->DashBurst(position, direction, color);
}
void FxKit::RingSplash(Vec3 center, float radius) {
    if (output) output->RingSplash(center, radius);
}
void FxKit::Confetti(Vec3 center, float radius, int count) {
    if (output) output->Confetti(center, radius, count);
}
void FxKit::Clear() {
    if (output) output->Clear();
}

void FxKit::ResetStatics() { output = nullptr; }

void RingEffect::Spawn(Vec3 position, float startRadius, float endRadius, float thickness, float life, Color color,
                       int dots, int order) {
    if (output) output->Ring(position, startRadius, endRadius, thickness, life, color, dots, order);
}
