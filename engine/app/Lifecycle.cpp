#include "engine/app/Lifecycle.h"

#include "engine/base/Statics.h"

namespace {
bool paused = false, quitting = false;

const Statics::Entry reset{&Lifecycle::ResetStatics};
} // namespace

bool Lifecycle::IsPaused() { return paused; }

void Lifecycle::Pause() {
    if (paused) return;
    paused = true;
    Paused();
}

void Lifecycle::Resume() {
    if (!paused) return;
    paused = false;
    Resumed();
}

void Lifecycle::Quit() {
    if (quitting) return;
    quitting = true;
    Quitting();
}

void Lifecycle::ResetStatics() {
    paused = quitting = false;
    for (Event<>* event : {&Paused, &Resumed, &Quitting, &LowMemory}) event->Clear();
}
