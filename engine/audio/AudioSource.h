#pragma once

#include "engine/audio/AudioClip.h"
#include "engine/audio/AudioMixer.h"
#include "engine/scene/Component.h"

// Plays one clip at a time. The fields may change while it sounds; they are heard from the next frame on.
// It falls silent with its object, when it is switched off, and when its clip is destroyed.
class AudioSource final : public Component {
public:
    AudioGroup Group = AudioGroup::Sfx;
    float Volume = 1; // 0..1
    float Pitch = 1;  // 0.1..4; 2 is an octave higher and twice as fast
    // -1 is left, 1 is right. A mono clip keeps its power (in the middle each side has 0.71 of it),
    // a stereo clip its balance: the far side fades, the near one stays.
    float Pan = 0;
    bool Loop = false;
    bool LowPass = false;
    float Cutoff = 22000; // hertz, of the low-pass
    int Priority = 128;   // 0 matters most: it goes on when too many play

    AudioClip* Clip() const { return clip.Get(); }
    void SetClip(Ref<AudioClip> newClip); // stops the old one

    // From the beginning, or from where it was paused or placed. A clip that isn't loaded yet starts once it is.
    // Nothing happens while the source is inactive.
    void Play();
    void Pause();
    void Resume(); // only what was paused
    void Stop();   // and back to the beginning
    bool IsPlaying() const;

    // Seconds into the clip.
    float Position() const;
    void SetPosition(float seconds);

    void LateUpdate() override;
    void Disabled() override { Stop(); }

private:
    enum class Mode { Stopped, Paused, Playing };

    void Begin();   // as soon as the clip is loaded
    void Silence(); // within a few milliseconds
    void Tell() const;
    bool Sounds() const;

    Ref<AudioClip> clip;
    Mode mode = Mode::Stopped;
    double place = 0;            // where it begins or goes on, in frames of the mixer
    AudioVoice* voice = nullptr; // lent by the mixer, which takes it back when the clip is over
};
