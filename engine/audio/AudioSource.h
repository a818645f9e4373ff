#pragma once

#include "engine/audio/AudioClip.h"
#include "engine/audio/AudioMixer.h"
#include "engine/scene/Component.h"

// Plays one clip at a time. Its settings may change during playback and take effect in the next frame. Playback stops
// when the source is disabled or its clip is destroyed.
class AudioSource final : public Component {
public:
    AudioGroup Group = AudioGroup::Sfx;
    float Volume = 1; // volume from 0 (silent) to 1
    float Pitch = 1;  // speed, 0.1..4; 2 is twice as fast and an octave higher
    // From -1 (left) to 1 (right). Mono clips are panned with constant power, so in the middle each side plays at 0.71
    // of the volume. For stereo clips, the far side gets quieter and the near one stays.
    float Pan = 0;
    bool Loop = false;
    bool LowPass = false;
    float Cutoff = 22000; // cutoff frequency of the low-pass filter, in hertz
    int Priority = 128;   // 0 is the highest priority: the source goes on when too many sounds are playing

    AudioClip* Clip() const { return clip.Get(); }
    void SetClip(Ref<AudioClip> newClip); // changes the clip, and stops the one that is playing

    // Plays from the beginning, or from the position set by Pause or SetPosition. A clip that is still loading starts
    // as soon as it is ready. Does nothing while the source is inactive.
    void Play();
    void Pause();
    void Resume(); // continues playback after Pause; otherwise does nothing
    void Stop();   // stops playback and returns to the beginning
    bool IsPlaying() const;

    // Position in the clip, in seconds.
    float Position() const;
    void SetPosition(float seconds);

    void LateUpdate() override;
    void Disabled() override { Stop(); }

private:
    enum class Mode { Stopped, Paused, Playing };

    void Begin();   // starts a voice if the clip is loaded, otherwise starts loading
    void Silence(); // fades the sound out within a few milliseconds
    void Tell() const;
    bool Sounds() const;

    Ref<AudioClip> clip;
    Mode mode = Mode::Stopped;
    double place = 0;            // frame of the mixer's rate where playback starts or continues
    AudioVoice* voice = nullptr; // the mixer's voice that plays the clip; the mixer takes it back at the end
};
