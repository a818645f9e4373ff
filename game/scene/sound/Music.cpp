/*
 * Remembers which track was asked for last and passes music requests on to the attached output or,
 * without one, to the audio driver. When there is neither, the request reaches nobody. Current
 * gives the requested track, which may still be loading.
 */
#include "game/scene/sound/Music.h"

#include "engine/base/Statics.h"
#include "game/scene/sound/AudioDriver.h"
#include "game/scene/sound/AudioKit.h"

namespace {
Music::Output* output = nullptr;
MusicTrack current = MusicTrack::None;
const Statics::Entry reset{&Music::ResetStatics};
} // namespace

void Music::Attach(Output* given) { output = given; }
MusicTrack Music::Current() { return current; }

void Music::Play(MusicTrack track, float fade) {
    // Repeating a request would otherwise restart the fade or reach the output twice.
    if (track == current) return;
    current = track;
    if (output)
        output->Play(track, fade);
    else if (AudioDriver* driver = AudioKit::Driver())
        driver->PlayMusic(track, fade);
}

void Music::Duck(float level, float seconds) {
    if (output)
        output->Duck(level, seconds);
    else if (AudioDriver* driver = AudioKit::Driver())
        driver->Duck(level, seconds);
}

void Music::SetMuffled(bool muffled) {
    if (output)
        output->SetMuffled(muffled);
    else if (AudioDriver* driver = AudioKit::Driver())
        driver->Muffled = muffled;
}

void Music::ResetStatics() {
    output = nullptr;
    current = MusicTrack::None;
}
