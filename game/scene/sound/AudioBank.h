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

// All sounds of the game and how to play them. Read from a data file that ships with the game and is edited by hand.
struct AudioBank {
    static constexpr std::string_view ResourcePath = "Quorbel/AudioBank";

    struct SfxEntry {
        SfxId Id = SfxId::None;
        std::vector<std::unique_ptr<AudioClip>> Clips; // variants of the sound; one is picked at random each time
        float Volume = 1;
        float PitchCents = 0; // largest random change of pitch, in hundredths of a semitone up or down
        bool Ui = false;      // whether the sound belongs to the user interface, not to the game world
        bool Jingle = false;  // whether the music gets quieter while the sound plays
    };
    struct MusicEntry {
        MusicTrack Track = MusicTrack::None;
        std::unique_ptr<AudioClip> Clip;
        float Volume = 1;
    };

    std::string Mixer; // name of the mixer; without one, the volume settings have no effect
    AudioGroup MusicGroup = AudioGroup::Music, SfxGroup = AudioGroup::Sfx;
    // Mixer group of the user interface; without a value, it uses that of the effects.
    std::optional<AudioGroup> UiGroup;
    std::vector<SfxEntry> Sfx;
    std::vector<MusicEntry> Music;

    // Reads the sound bank. Null when the file is missing or broken; a broken file is logged. Clips are loaded later.
    static std::unique_ptr<AudioBank> Load();
    static std::string_view NameOf(MusicTrack track);
};
