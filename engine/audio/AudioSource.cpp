/*
 * Plays a clip through a voice borrowed from the mixer. The mode holds what was asked for, and the
 * voice pointer what is being mixed; playing without a voice means that the clip is still loading.
 * LateUpdate drives this each frame: it retries Begin until the clip is ready, then passes the
 * current settings to the voice, and stops the source once the voice has ended.
 */
#include "engine/audio/AudioSource.h"

#include "engine/audio/AudioVoice.h"
#include "engine/base/Math.h"

#include <cmath>

namespace {
// Clamps a value and turns NaN into the lower limit, because the mixer computes memory positions from the result.
float Within(float value, float low, float high) { return std::fmin(std::fmax(value, low), high); }
} // namespace

// The pointer can outlast the loan: the voice may have finished or have another owner by now, so
// both are checked before it is used.
bool AudioSource::Sounds() const { return voice && voice->Owner == this && voice->Now == AudioVoice::Stage::Playing; }

bool AudioSource::IsPlaying() const {
    if (mode != Mode::Playing || !clip) return false;
    // A source without a voice counts as playing while it waits for its clip to load.
    return voice ? Sounds() : clip->LoadState() != AudioClip::State::Failed;
}

void AudioSource::SetClip(Ref<AudioClip> newClip) {
    Stop();
    clip = std::move(newClip);
}

void AudioSource::Play() {
    if (!IsActive()) return;
    // Only a call during playback restarts from the beginning. After Pause or SetPosition the
    // stored place remains.
    if (mode == Mode::Playing) place = 0;
    Silence();
    // Set before Begin, which may call Stop and so must have the last word on the mode.
    mode = Mode::Playing;
    Begin();
}

void AudioSource::Pause() {
    if (!IsPlaying()) return;
    // Must come before Silence, which drops the voice and with it the position.
    if (Sounds()) place = voice->Heard;
    Silence();
    mode = Mode::Paused;
}

void AudioSource::Resume() {
    if (mode == Mode::Paused) Play();
}

void AudioSource::Stop() {
    Silence();
    mode = Mode::Stopped;
    place = 0;
}

float AudioSource::Position() const {
    return static_cast<float>((Sounds() ? voice->Heard.load() : place) / AudioMixer::Rate);
}

void AudioSource::SetPosition(float seconds) {
    const bool jumps = Sounds();
    place = std::round(Within(seconds, 0, 1e6f) * AudioMixer::Rate);
    if (!jumps) return;
    Silence();
    Begin();
}

void AudioSource::Begin() {
    if (clip) clip->Load();
    if (clip && clip->LoadState() == AudioClip::State::Loading) return;
    AudioFeed sound = clip ? clip->Playable(place) : AudioFeed();
    if (sound && sound.Frames() > 0) voice = AudioMixer::FindVoice(this, Priority);
    if (!voice) return Stop();
    // Start takes its first gains and cutoff from these wishes, so they must be set by then.
    Tell();
    voice->Start(std::move(sound), place);
}

void AudioSource::Silence() {
    if (Sounds()) voice->Leave();
    voice = nullptr;
}

void AudioSource::Tell() const {
    const float volume = Within(Volume, 0, 1) * AudioMixer::GroupVolume(Group);
    const float pan = Within(Pan, -1, 1);
    const bool mono = clip->Channels() == 1;
    // At pan 0.5, a mono clip gets 0.38 on the left and 0.92 on the right, while a stereo clip
    // gets 0.5 and 1.
    voice->Wish.Left = volume * (mono ? std::cos((pan + 1) * Pi / 4) : std::fmin(1 - pan, 1.0f));
    voice->Wish.Right = volume * (mono ? std::sin((pan + 1) * Pi / 4) : std::fmin(1 + pan, 1.0f));
    voice->Wish.Pitch = Within(Pitch, 0.1f, AudioVoice::HighestPitch);
    voice->Wish.Cutoff = LowPass ? Within(Cutoff, 10, LowPassFilter::Open) : LowPassFilter::Open;
    voice->Wish.Loop = Loop;
}

void AudioSource::LateUpdate() {
    if (mode != Mode::Playing) return;
    if (!IsPlaying())
        Stop();
    else if (!voice)
        Begin(); // try to start again: the clip may have loaded in the meantime
    else
        Tell();
}
