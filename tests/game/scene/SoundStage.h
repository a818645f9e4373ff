/*
 * Sets up a game with a sound bank of generated clips and moves its time forward by hand. A test
 * first ships a bank, then calls Begin, which creates the audio objects and loads their clips, and
 * then lets time pass with Frame or Wait. Sound is mixed in step with the game clock and thrown
 * away, so results do not depend on an audio device.
 */
#pragma once

#include "engine/audio/AudioSource.h"
#include "engine/audio/WavFile.h"
#include "engine/base/Clock.h"
#include "engine/scene/Scene.h"
#include "game/scene/sound/AudioDriver.h"
#include "game/scene/sound/AudioKit.h"
#include "tests/game/GameFolder.h"

#include <gtest/gtest.h>

// A game with a small sound bank. Tests can check the state of every playing sound.
struct SoundStage : testing::Test {
    static constexpr float FrameSeconds = 0.01f;

    GameFolder Folder;

    // Adds a sound bank. Each of its clips lasts one second.
    void ShipBank(std::string_view bank, std::initializer_list<const char*> clips) const {
        // The bank has to be there first, because its location tells where the clips belong.
        Folder.Ship("Quorbel/AudioBank.json", bank);
        const std::filesystem::path folder = Resources::File("Quorbel/AudioBank")->parent_path();
        for (const char* clip : clips) {
            // The files hold WAV data in spite of their ending.
            const std::filesystem::path file = folder / (std::string(clip) + ".ogg");
            std::filesystem::create_directories(file.parent_path());
            std::vector<float> wave(AudioMixer::Rate);
            // Other tests compare exported samples with this wave, such as 0.5 * sin(1.5) at
            // sample 30.
            for (std::size_t at = 0; at < wave.size(); ++at) wave[at] = 0.5f * std::sin(static_cast<float>(at) * 0.05f);
            WavFile::Write(file, wave, 1, AudioMixer::Rate);
        }
    }
    static void Begin() {
        AudioKit::Init(SceneObject::Create("Game"));
        // Clips are loaded at once, so that no test depends on the timing of background loading.
        // Entries without a usable sound are null and skipped.
        for (int id = 1; id < SfxCount; ++id)
            if (const AudioBank::SfxEntry* entry = AudioKit::Entry(static_cast<SfxId>(id)))
                for (const auto& clip : entry->Clips) clip->LoadNow();
        for (const MusicTrack track : {MusicTrack::Lobby, MusicTrack::Arena})
            if (AudioClip* clip = AudioKit::MusicClip(track)) clip->LoadNow();
    }
    static void Frame(float seconds = FrameSeconds) {
        // The clock moves first, so that the scene and the mixer both see the new time.
        Clock::Advance(seconds);
        Scene::Step();
        AudioMixer::Step();
        Scene::EndFrame();
        // Room for 4800 frames in stereo. Longer steps are mixed in several blocks, the last of
        // which may be shorter.
        std::array<float, 9600> heard;
        for (int left = RoundToInt(seconds * AudioMixer::Rate); left > 0; left -= 4800)
            AudioMixer::Render(heard.data(), std::min(left, 4800));
    }
    static void Wait(float seconds) {
        // Rounding matters, as 0.25f / 0.01f may fall just below 25 and lose a frame.
        for (int frame = RoundToInt(seconds / FrameSeconds); frame > 0; --frame) Frame();
    }

    static AudioSource& Source(const std::string& name) {
        return *Scene::Find("Game/Audio/" + name)->Get<AudioSource>();
    }
    static std::vector<AudioSource*> Playing() {
        std::vector<AudioSource*> playing;
        // Only the voices for sound effects are looked at. Music has its own sources and never
        // appears here.
        for (std::size_t voice = 0; voice < AudioDriver::Voices; ++voice)
            if (AudioSource& source = Source("Voice" + std::to_string(voice)); source.IsPlaying())
                playing.push_back(&source);
        return playing;
    }
};
