/*
 * Loads the shipped sound bank from the built resources and measures its clips: how they start and
 * end, their spectrum, the likeness of variants, loudness, loop seams and size on disk. Most tests
 * take raw samples through Samples(), while the test of music against effects plays clips through
 * the mixer with Heard(), so that the volumes of the game count as well. The fixture resets the
 * global state before and after each test, because the tests share it.
 */
#include "engine/audio/AudioSource.h"
#include "engine/base/Clock.h"
#include "engine/base/Math.h"
#include "engine/base/Statics.h"
#include "engine/scene/Scene.h"
#include "game/scene/sound/AudioKit.h"
#include "tools/sound/Loudness.h"
#include "tools/sound/Spectrum.h"

#include "tests/support/BuiltResources.h"
#include <algorithm>
#include <cmath>
#include <gtest/gtest.h>
#include <numeric>

// Measures all sounds of the game, because nobody can listen to them all after every change.
namespace {
struct ShippedSounds : testing::Test {
    ShippedSounds() {
        Statics::ResetAll();
        // Comes after the reset and before the kit starts, so that the kit finds the shipped
        // files.
        Resources::SetFolder(BuiltResources);
        AudioKit::Init(SceneObject::Create("Game"));
    }
    ~ShippedSounds() override { Statics::ResetAll(); }

    static std::vector<const AudioBank::SfxEntry*> Effects() {
        std::vector<const AudioBank::SfxEntry*> entries;
        // Starts at 1, so id 0 is left out. A gap in the bank is reported with its id.
        for (int id = 1; id < SfxCount; ++id) {
            entries.push_back(AudioKit::Entry(static_cast<SfxId>(id)));
            EXPECT_TRUE(entries.back()) << "the bank lacks effect " << id;
        }
        return entries;
    }
    static Wave Samples(AudioClip& clip) {
        EXPECT_TRUE(clip.LoadNow()) << clip.Name();
        return clip.Samples();
    }
    // A clip as the player hears it, with all volume settings of the game applied.
    static Wave Heard(AudioClip& clip, float volume, AudioGroup group) {
        clip.LoadNow();
        AudioSource& source = SceneObject::Create("Ear").Add<AudioSource>();
        source.SetClip(clip);
        source.Volume = volume;
        source.Group = group;
        source.Play();
        // Two samples per frame, left and right: half a second takes half of Rate in frames and
        // thus Rate samples.
        Wave heard(static_cast<std::size_t>(clip.Seconds() * AudioMixer::Rate) * 2);
        AudioMixer::Render(heard.data(), static_cast<int>(heard.size() / 2));
        // Render() takes no source and mixes whatever plays, so this one must be gone before the
        // next clip is measured.
        source.Object().Destroy();
        Scene::EndFrame();
        return heard;
    }
};

TEST_F(ShippedSounds, StartAtOnceEndSoftlyAndSuitPhoneSpeakers) {
    for (const AudioBank::SfxEntry* entry : Effects())
        for (const auto& clip : entry->Clips) {
            const Wave wave = Samples(*clip);
            const float peak = Peak(wave);
            const auto begin =
                std::find_if(wave.begin(), wave.end(), [&](float at) { return std::abs(at) > peak / 10; });
            EXPECT_LT(begin - wave.begin(), Rate / 100) << clip->Name() << " starts late";
            EXPECT_LT(peak, 0.98f) << clip->Name() << " is too loud";
            // The last tenth of a millisecond, 4 samples at a rate of 48000, must be near silence.
            EXPECT_LT(Peak(Wave(wave.end() - Rate / 10000, wave.end())), 0.005f)
                << clip->Name() << " ends with a click";
            EXPECT_GT(ShareBetween(wave, 300, 5000), 0.85) << clip->Name() << " is not for small loudspeakers";
        }
}

TEST_F(ShippedSounds, ImpactsHaveABrightStartAndSomeBass) {
    using enum SfxId;
    for (const SfxId id : {Bump, BumpHard, WallBump, Burst, Land, Stamp, Explosion, TileFall, RingDrop})
        for (const auto& clip : AudioKit::Entry(id)->Clips) {
            // touch is the first fiftieth of a second, 20 milliseconds, where an impact has its
            // bright part. It is cut from wave, which must therefore be declared first.
            const Wave wave = Samples(*clip), touch(wave.begin(), wave.begin() + Rate / 50);
            EXPECT_GT(ShareBetween(touch, 2500, 20000), 0.025) << clip->Name() << " is dull";
            EXPECT_GT(ShareBetween(wave, 60, 300), 0.01) << clip->Name() << " weighs nothing";
        }
}

TEST_F(ShippedSounds, HaveVariantsThatSoundDifferent) {
    for (const AudioBank::SfxEntry* entry : Effects())
        for (std::size_t one = 1; one < entry->Clips.size(); ++one) {
            const Wave first = Samples(*entry->Clips[one - 1]), second = Samples(*entry->Clips[one]);
            const std::size_t length = std::min(first.size(), second.size());
            // Only the common length is multiplied, because inner_product does not check the end
            // of its second range.
            const double both = std::inner_product(first.begin(), first.begin() + static_cast<std::ptrdiff_t>(length),
                                                   second.begin(), 0.0);
            const double energy = std::inner_product(first.begin(), first.end(), first.begin(), 0.0)
                                  * std::inner_product(second.begin(), second.end(), second.begin(), 0.0);
            // Dividing by the root of both energies leaves the likeness of the shapes, whatever
            // their volume. A copy at half volume gives 0.5 / sqrt(1 * 0.25) = 1 and fails, and so
            // does an inverted copy, because of abs.
            EXPECT_LT(std::abs(both) / std::sqrt(energy), 0.8) << entry->Clips[one]->Name();
        }
}

TEST_F(ShippedSounds, AreAsLoudAsSimilarSounds) {
    using enum SfxId;
    const std::vector<SfxId> families[] = {
        {UiTap, UiBack, TabSwitch, ToggleOn, ToggleOff, Locked},
        {PopupOpen, PopupClose, PageOpen, PageClose, Wipe},
        {ToastInfo, ToastSuccess, ToastWarning, ToastError, ToastReward, Join, Disconnect, MatchFound},
        {Coin, Gem, Xp, Pickup, PickupBig, Purchase},
        {Bump, BumpHard, WallBump, Shield},
        {Jump, Land, Dash, Pop, HeroTap},
        {Splash, SplashSmall, Fall, Respawn},
        {Count, Go, TimeUp, Hurry, Whistle, Overtime, SuddenDeath},
        {Crack, Crumble, TileFall, BombPass, BombLit},
        {Explosion, Burst, RingDrop},
        {AbilityBounce, AbilityBlackHole, AbilityIron, AbilityPearl, AbilityMeteor, AbilityGold, AbilityWater,
         AbilityGeneric},
        {Win, Lose, LevelUp, RoundOver, SfxId::Podium, RevealSting, HatchBurst, Celebrate},
    };
    for (const std::vector<SfxId>& family : families) {
        double quietest = 0, loudest = -100;
        for (const SfxId id : family)
            for (const auto& clip : AudioKit::Entry(id)->Clips) {
                // The volume in the bank acts as a gain in decibels: 1 adds 0, and 0.5 takes away
                // about 6.
                const double loudness = Loudness::Loudest(Samples(*clip), 1, 100)
                                        + 20 * std::log10(static_cast<double>(AudioKit::Entry(id)->Volume));
                quietest = std::min(quietest, loudness);
                loudest = std::max(loudest, loudness);
            }
        EXPECT_LT(loudest - quietest, 3) << "in the family of effect " << static_cast<int>(family.front());
    }
}

TEST_F(ShippedSounds, MusicIsQuieterThanEffectsAndEvenlyLoud) {
    double loudestEffect = -100, quietest = 0, loudest = -100;
    for (const AudioBank::SfxEntry* entry : Effects())
        for (const auto& clip : entry->Clips)
            loudestEffect = std::max(
                loudestEffect,
                Loudness::Loudest(Heard(*clip, entry->Volume * AudioKit::SfxVolume, AudioKit::SfxGroup()), 2, 400));
    for (const MusicTrack track : {MusicTrack::Lobby, MusicTrack::Arena, MusicTrack::Final, MusicTrack::Podium}) {
        const AudioBank::MusicEntry* entry = AudioKit::MusicEntry(track);
        ASSERT_TRUE(entry);
        const double loudness =
            Loudness::Whole(Heard(*entry->Clip, entry->Volume * AudioKit::MusicVolume, AudioGroup::Music), 2);
        quietest = std::min(quietest, loudness);
        loudest = std::max(loudest, loudness);
    }
    // The differences are in decibels. If the loudest effect measures -14, the tracks must lie
    // between -24 and -20, and less than 1 apart.
    EXPECT_LT(loudest - quietest, 1);
    EXPECT_GT(loudestEffect - loudest, 6);
    EXPECT_LT(loudestEffect - quietest, 10);
}

TEST_F(ShippedSounds, MusicLoopsWithoutASeam) {
    for (const MusicTrack track : {MusicTrack::Lobby, MusicTrack::Arena, MusicTrack::Final, MusicTrack::Podium}) {
        AudioClip& clip = *AudioKit::MusicClip(track);
        const Wave wave = Samples(clip);
        EXPECT_GE(clip.Seconds(), 60) << clip.Name();
        // Compares the jump where the end of the music meets its start with the jumps in the tenth of a second around
        // it. A jump is how far a sample is off the line through its neighbours.
        const std::size_t frames = wave.size() / 2;
        float seam = 0, around = 0;
        for (std::size_t frame = frames - Rate / 20; frame < frames + Rate / 20; ++frame) {
            // Wraps around the end as the loop does, and reads the left channel only.
            const auto at = [&](std::size_t offset) { return wave[(frame + offset) % frames * 2]; };
            // With 1000 frames, the triples that start at 998, 999 and 1000 count as the seam:
            // 998, 999, 0, then 999, 0, 1, then 0, 1, 2.
            float& sharpest = frame + 3 > frames && frame < frames + 1 ? seam : around;
            // A straight slope such as 0.1, 0.2, 0.3 gives 0; a peak of 0.1, 0.2, 0.1 gives 0.2.
            sharpest = std::max(sharpest, std::abs(at(0) - 2 * at(1) + at(2)));
        }
        // The floor of 0.03 keeps a small jump in a quiet passage from failing.
        EXPECT_LT(seam, std::max(around, 0.03f)) << clip.Name();
    }
}

TEST_F(ShippedSounds, FitIntoEightMegabytes) {
    std::uintmax_t bytes = 0;
    // Subfolders are not counted, because directory_iterator does not go down into them. The limit
    // of 8u << 20 is 8,388,608 bytes.
    for (const char* folder : {"Quorbel/Sounds", "Quorbel/Music"})
        for (const auto& file : std::filesystem::directory_iterator(std::filesystem::path(BuiltResources) / folder))
            bytes += file.file_size();
    EXPECT_LT(bytes, 8u << 20);
}
} // namespace
