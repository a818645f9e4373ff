#include "engine/app/Lifecycle.h"

#include "engine/audio/AudioMixer.h"
#include "engine/base/Statics.h"
#include "engine/render/ImageFile.h"
#include "engine/store/Files.h"
#include "engine/store/SettingsStore.h"

namespace {
bool paused = false, quitting = false;

const Statics::Entry reset{&Lifecycle::ResetStatics};
} // namespace

bool Lifecycle::IsPaused() { return paused; }

void Lifecycle::Pause() {
    if (paused) return;
    paused = true;
    Paused();
    AudioMixer::SetPaused(true);
    KeepFiles();
}

void Lifecycle::Resume() {
    if (!paused) return;
    paused = false;
    AudioMixer::SetPaused(false);
    Resumed();
}

void Lifecycle::Quit() {
    if (quitting) return;
    quitting = true;
    Quitting();
    KeepFiles();
}

void Lifecycle::KeepFiles() {
    SettingsStore::Save();
    Files::Flush();
    ImageFile::FinishSaving();
}

void Lifecycle::ResetStatics() {
    paused = quitting = false;
    for (Event<>* event : {&Paused, &Resumed, &Quitting, &LowMemory}) event->Clear();
}
