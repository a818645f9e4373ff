#pragma once

#include "engine/audio/AudioClip.h"
#include "engine/audio/AudioMixer.h"
#include "game/scene/sound/Music.h"
#include "game/scene/sound/Sfx.h"

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// Every sound of the game, and how it is played. A data file beside the program, made by hand.
struct AudioBank {
    static constexpr std::string_view ResourcePath = "Quorbel/AudioBank";

    struct SfxEntry {
        SfxId Id = SfxId::None;
        std::vector<std::unique_ptr<AudioClip>> Clips; // one is chosen each time
        float Volume = 1;
        float PitchCents = 0; // up or down, by chance
        bool Ui = false;      // belongs to the screens, not to the world
        bool Jingle = false;  // the music steps back for it
    };
    struct MusicEntry {
        MusicTrack Track = MusicTrack::None;
        std::unique_ptr<AudioClip> Clip;
        float Volume = 1;
    };

    std::string Mixer; // its name; without one the volume settings have no effect
    AudioGroup MusicGroup = AudioGroup::Music, SfxGroup = AudioGroup::Sfx;
    std::optional<AudioGroup> UiGroup; // none: that of the effects
    std::vector<SfxEntry> Sfx;
    std::vector<MusicEntry> Music;

    // None when it is missing or broken; the latter is logged. Clips are read later.
    static std::unique_ptr<AudioBank> Load();
    static std::string_view NameOf(MusicTrack track);
};
