/*
 * Turns requests for sounds into settings of audio sources. An effect plays at once on one of a
 * fixed set of voices, while a music request is only stored and starts once the bank and its clip
 * are ready. The two music slots take turns, so a new track fades in as the old one fades out.
 * Update retries a waiting request, then computes the music's volume anew from ducking, muffling,
 * settings and fades. Build must come first, because the other steps use the sources it creates.
 */
#include "game/scene/sound/AudioDriver.h"

#include "engine/base/Clock.h"
#include "engine/base/Math.h"
#include "engine/scene/SceneObject.h"
#include "game/player/GameSettings.h"
#include "game/scene/sound/AudioKit.h"

#include <algorithm>
#include <fmt/format.h>

namespace {
constexpr float ShortestFade = 0.05f;                 // seconds
constexpr float DuckDown = 6, DuckUp = 1.5f;          // how fast the music's volume falls and recovers, per second
constexpr float MuffleSpeed = 4;                      // per second
constexpr float MuffledVolume = 0.55f;                // fraction of the music's volume that is left
constexpr float OpenCutoff = 22000, Muffling = 21100; // hertz: usual cutoff, and by how much muffling lowers it
constexpr float LongestStep = 0.1f;                   // seconds

AudioSource& AddSource(SceneObject& parent, std::string name, AudioGroup group) {
    AudioSource& source = SceneObject::Create(std::move(name), &parent).Add<AudioSource>();
    source.Group = group;
    return source;
}
} // namespace

void AudioDriver::Build(const AudioBank* bank) {
    for (std::size_t voice = 0; voice < Voices; ++voice)
        voices[voice] = AddSource(Object(), fmt::format("Voice{}", voice), AudioKit::SfxGroup());
    for (std::size_t slot = 0; slot < music.size(); ++slot) {
        AudioSource& source =
            AddSource(Object(), fmt::format("Music{}", slot), bank ? bank->MusicGroup : AudioGroup::Music);
        source.Loop = true;
        source.Priority = 0;
        source.Volume = 0;
        music[slot].Source = source;
    }
}

void AudioDriver::PlaySfx(AudioClip& clip, float volume, float pitch, float pan, AudioGroup group) {
    // Picks a free voice, or the one that has played the longest.
    std::size_t chosen = 0;
    for (std::size_t voice = 0; voice < Voices; ++voice) {
        if (!voices[voice]->IsPlaying()) {
            chosen = voice;
            break;
        }
        if (voiceStart[voice] < voiceStart[chosen]) chosen = voice;
    }
    AudioSource& source = *voices[chosen];
    source.SetClip(clip);
    source.Volume = volume;
    source.Pitch = pitch;
    source.Pan = pan;
    source.Group = group;
    source.Play();
    voiceStart[chosen] = Clock::UnscaledTime();
}

void AudioDriver::PlayMusic(MusicTrack track, float fade) {
    pending = track;
    pendingWaiting = true;
    // The lower limit keeps the division in TryStartPending finite: a fade of 0 becomes 0.05 s, or
    // a speed of 20 per second.
    pendingFade = std::max(fade, ShortestFade);
    TryStartPending();
}

void AudioDriver::TryStartPending() {
    if (!pendingWaiting || !AudioKit::Ready()) return;
    AudioClip* clip = AudioKit::MusicClip(pending);
    if (clip) {
        clip->Load();
        // The request stays waiting and the old track plays on; Update tries again in the next
        // frame.
        if (clip->LoadState() == AudioClip::State::Loading) return;
        if (clip->LoadState() == AudioClip::State::Failed) clip = nullptr;
    }
    pendingWaiting = false;

    MusicSlot& old = music[active];
    // The wanted track can still be in the active slot if a change was called back before it
    // began: Lobby plays, Arena is loading, Lobby is asked for again. It then plays on without a
    // restart.
    if (old.Track == pending && (pending == MusicTrack::None || old.Source->IsPlaying())) {
        old.Target = pending == MusicTrack::None ? 0 : 1;
        return;
    }
    active = 1 - active;
    MusicSlot& next = music[active];
    old.Target = 0;
    old.FadeSpeed = next.FadeSpeed = 1 / pendingFade;
    next.Track = pending;
    next.Target = clip ? 1 : 0;
    // This slot may still be fading out an earlier track, which is cut off here.
    next.Source->Stop();
    if (!clip) return;
    next.Gain = AudioKit::MusicEntry(pending)->Volume;
    next.Level = 0;
    next.Source->SetClip(*clip);
    next.Source->Volume = 0;
    next.Source->Play();
}

void AudioDriver::Duck(float level, float seconds) {
    const double now = Clock::UnscaledTime();
    // Ending the time now makes the next call count as a new one, not held to the old level.
    if (level >= 0.999f) {
        duckTarget = 1;
        duckUntil = now;
        return;
    }
    // While the music is lowered already, another call can only make it quieter or extend the time.
    const bool running = now < duckUntil;
    // If 0.28 has 2 s left, a call with 0.5 for 3 s keeps 0.28 and lasts 3 s.
    const double end = now + static_cast<double>(seconds);
    duckTarget = running ? std::min(duckTarget, Clamp01(level)) : Clamp01(level);
    duckUntil = running ? std::max(duckUntil, end) : end;
}

void AudioDriver::Update() {
    if (settingsFrames > 0) {
        --settingsFrames;
        AudioKit::ApplySettings();
    }
    TryStartPending();

    // A long frame counts as 0.1 s at most, so that fades don't jump after a hitch.
    const float step = std::min(Clock::UnscaledDelta(), LongestStep);
    if (Clock::UnscaledTime() > duckUntil) duckTarget = 1;
    duck = MoveToward(duck, duckTarget, (duckTarget < duck ? DuckDown : DuckUp) * step);
    muffle = MoveToward(muffle, Muffled ? 1 : 0, MuffleSpeed * step);
    const bool off = !GameSettings::Music() || AudioKit::Muted();
    const float master = duck * AudioKit::MusicVolume * Lerp(1, MuffledVolume, muffle);

    for (MusicSlot& slot : music) {
        // The slot's own Target is left alone, so the music fades back in when it is switched on
        // again.
        const float target = off ? 0 : slot.Target;
        slot.Level = MoveToward(slot.Level, target, slot.FadeSpeed * step);
        AudioSource& source = *slot.Source;
        source.Volume = master * slot.Level * slot.Gain;
        source.LowPass = muffle > 0.01f;
        // Full muffling leaves 22000 - 21100 = 900 hertz.
        source.Cutoff = OpenCutoff - Muffling * muffle;
        if (slot.Level <= 0.001f && target <= 0)
            source.Pause();
        else if (target > 0 && !source.IsPlaying())
            source.Resume();
    }
}
