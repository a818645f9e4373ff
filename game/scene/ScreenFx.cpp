#include "game/scene/ScreenFx.h"

#include "engine/base/Statics.h"

namespace {
ScreenFx::Output* output = nullptr;
const Statics::Entry reset{&ScreenFx::ResetStatics};
} // namespace

void ScreenFx::Attach(Output* given) { output = given; }

void ScreenFx::Flash(Color color, float alpha, float seconds) {
    if (output) output->Flash(color, alpha, seconds);
}
void ScreenFx::Pulse(Color color, float alpha, float seconds) {
    if (output) output->Pulse(color, alpha, seconds);
}
void ScreenFx::SpeedLines(float strength, float seconds) {
    if (output) output->SpeedLines(strength, seconds);
}
void ScreenFx::SetDanger(float level) {
    if (output) output->SetDanger(level);
}
void ScreenFx::Punch(float strength) {
    if (output) output->Punch(strength);
}
void ScreenFx::ClearAll() {
    if (output) output->ClearAll();
}

void ScreenFx::ResetStatics() { output = nullptr; }
