#pragma once

#include "engine/audio/AudioSource.h"
#include "game/scene/sound/Music.h"

#include <array>

struct AudioBank;

// Plays what Sfx and Music ask for: effects on twenty voices, music on two, of which one fades out while the
// other fades in.
class AudioDriver final : public Component {
public:
    static constexpr std::size_t Voices = 20;

    bool Muffled = false; // something lies in front of the game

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
        float FadeSpeed = 1; // a second
    };

    void TryStartPending();

    std::array<Ref<AudioSource>, Voices> voices;
    std::array<double, Voices> voiceStart{};
    std::array<MusicSlot, 2> music;
    std::size_t active = 0; // of the two

    MusicTrack pending = MusicTrack::None;
    bool pendingWaiting = false; // for the bank, and for the clip to be read
    float pendingFade = 1;

    float duck = 1, duckTarget = 1;
    double duckUntil = 0;
    float muffle = 0;
    int settingsFrames = 0; // in which the mixer is told the player's volumes once more
};
