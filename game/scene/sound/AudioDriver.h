#pragma once

#include "engine/audio/AudioSource.h"
#include "game/scene/sound/Music.h"

#include <array>

struct AudioBank;

// Plays sounds for Sfx and Music: effects on twenty voices, and music on two sources, so that one track can fade out
// while the next fades in.
class AudioDriver final : public Component {
public:
    static constexpr std::size_t Voices = 20;

    bool Muffled = false; // whether the music is quiet and dull, as while a popup is open

    void Build(const AudioBank* bank);
    void PlaySfx(AudioClip& clip, float volume, float pitch, float pan, AudioGroup group);
    void PlayMusic(MusicTrack track, float fade);
    void Duck(float level, float seconds);

    void Start() override { settingsFrames = 3; }
    void Update() override;

private:
    struct MusicSlot {
        Ref<AudioSource> Source;
        MusicTrack Track = MusicTrack::None;
        float Gain = 1, Target = 0, Level = 0;
        float FadeSpeed = 1; // how fast the volume fades, per second
    };

    void TryStartPending();

    std::array<Ref<AudioSource>, Voices> voices;
    std::array<double, Voices> voiceStart{};
    std::array<MusicSlot, 2> music;
    std::size_t active = 0; // index of the slot with the current track

    MusicTrack pending = MusicTrack::None;
    bool pendingWaiting = false; // whether the next track still waits for the sound bank or its clip
    float pendingFade = 1;

    float duck = 1, duckTarget = 1;
    double duckUntil = 0;
    float muffle = 0;
    int settingsFrames = 0; // frames left in which the volume settings are applied again
};
