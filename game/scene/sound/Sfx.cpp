/*
 * Decides whether an effect is heard and how, then hands it to the audio driver. Play and PlayAt
 * go to the attached output if there is one, otherwise both end in PlayPanned. That drops sounds
 * which are too quiet, repeated too soon or too many for one frame, and picks clip, pitch and
 * mixer group for the rest.
 */
#include "game/scene/sound/Sfx.h"

#include "engine/base/Clock.h"
#include "engine/base/Random.h"
#include "engine/base/Statics.h"
#include "engine/render/Camera.h"
#include "game/player/GameSettings.h"
#include "game/scene/sound/AudioDriver.h"
#include "game/scene/sound/AudioKit.h"
#include "game/scene/sound/Music.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace {
constexpr float Audible = 0.001f; // the lowest volume that is played
constexpr float Beside = 0.25f; // up to this far outside the picture, sounds keep their volume; a fraction of its size
constexpr float BesideVolume = 0.45f; // volume factor for sounds from farther outside
// At the right edge of the picture, x = 1, the pan is 0.5 * 1.4 = 0.7; the limit of 0.75 is
// reached just outside.
constexpr float PanWidth = 1.4f, FarthestPan = 0.75f;
constexpr float JingleDuck = 0.28f; // the music's volume while a jingle plays

struct State {
    Sfx::Output* Output = nullptr;
    std::array<double, SfxCount> LastPlay; // when each sound was last played, in unscaled seconds
    std::int64_t Frame = -1;
    int PlayedThisFrame = 0;

    // -1 means never played, as 0 is a valid time.
    State() { LastPlay.fill(-1); }
};
State state;
const Statics::Entry reset{&Sfx::ResetStatics};

void PlayPanned(SfxId id, float volume, float pitch, float pan) {
    if (id == SfxId::None || volume <= Audible || !Sfx::Enabled()) return;
    AudioDriver* driver = AudioKit::Driver();
    const AudioBank::SfxEntry* entry = AudioKit::Entry(id);
    if (!driver || !entry) return;

    const double now = Clock::UnscaledTime();
    double& last = state.LastPlay[static_cast<std::size_t>(id)];
    if (last >= 0 && now - last < static_cast<double>(Sfx::MinInterval)) return;
    if (state.Frame != Clock::Frame()) state.PlayedThisFrame = 0;
    state.Frame = Clock::Frame();
    // Checked before the time is stored, so a sound dropped here doesn't block its next play.
    if (state.PlayedThisFrame == Sfx::MaxPerFrame) return;
    last = now;
    ++state.PlayedThisFrame;

    AudioClip& clip = AudioKit::PickClip(*entry);
    if (entry->PitchCents > 0) pitch *= Sfx::Vary(entry->PitchCents);
    // The clamp comes before the common factor, so no effect gets louder than 0.9.
    driver->PlaySfx(clip, Clamp01(entry->Volume * volume) * AudioKit::SfxVolume, pitch, pan,
                    entry->Ui ? AudioKit::UiGroup() : AudioKit::SfxGroup());
    // Uses the varied pitch, because a 2 s clip at pitch 2 is over after 1 s. The lower limit
    // prevents a division by zero.
    if (entry->Jingle) Music::Duck(JingleDuck, clip.Seconds() / std::max(pitch, 0.1f));
}
} // namespace

void Sfx::Attach(Output* output) { state.Output = output; }

bool Sfx::Enabled() { return GameSettings::SoundEffects() && AudioKit::Ready() && !AudioKit::Muted(); }

void Sfx::Play(SfxId id, float volume, float pitch) {
    if (state.Output) return state.Output->Play(id, volume, pitch);
    PlayPanned(id, volume, pitch, 0);
}

void Sfx::PlayAt(SfxId id, Vec3 place, float volume, float pitch) {
    if (state.Output) return state.Output->PlayAt(id, place, volume, pitch);
    const Camera* camera = Camera::Main();
    if (!camera) return PlayPanned(id, volume, pitch, 0);
    const Vec3 seen = camera->ToViewport(place);
    const auto near = [](float across) { return across >= -Beside && across <= 1 + Beside; };
    // A negative z counts as outside, even if x and y fall within the picture.
    const bool onScreen = near(seen.x) && near(seen.y) && seen.z >= 0;
    PlayPanned(id, onScreen ? volume : volume * BesideVolume, pitch,
               Clamp((seen.x - 0.5f) * PanWidth, -FarthestPan, FarthestPan));
}

// 1200 cents are an octave, which doubles the pitch. With 50 cents, the factor lies between about
// 0.97 and 1.03.
float Sfx::Vary(float cents) { return std::exp2(Random::Range(-cents, cents) / 1200); }

void Sfx::ResetStatics() { state = {}; }
