/*
 * Follows the volume, filter and position of the two music sources while tracks fade, are muffled,
 * make way for a jingle or are switched off. The fixture starts the lobby music and waits until it
 * is fully faded in, so each test begins at a steady volume. Waits are slightly longer than the
 * fades they cover, so that rounding of frames does not matter.
 */
#include "game/player/GameSettings.h"
#include "game/scene/sound/Music.h"
#include "game/scene/sound/Sfx.h"
#include "tests/game/scene/SoundStage.h"

namespace {
constexpr float Full = 0.55f; // the volume of music without changes by its track

struct MusicBench : SoundStage {
    MusicBench() {
        // Arena plays at half volume to show that the factor of a track is applied. The clip of
        // Final is never shipped, so loading it fails.
        ShipBank(R"({"Sfx": [{"Name": "Win", "Clips": ["Win"], "Jingle": true}],
                     "Music": [{"Name": "Lobby", "Clip": "Lobby"}, {"Name": "Arena", "Clip": "Arena", "Volume": 0.5},
                               {"Name": "Final", "Clip": "Missing"}]})",
                 {"Sounds/Win", "Music/Lobby", "Music/Arena"});
        Begin();
        Frame();
        Music::Play(MusicTrack::Lobby, 1);
        Wait(1.1f);
    }
};

struct MusicTracks : MusicBench {
    // Music begins on the second of its two sources.
    AudioSource &Lobby = Source("Music1"), &Arena = Source("Music0");
};

TEST_F(MusicTracks, FadeIntoEachOther) {
    EXPECT_NEAR(Lobby.Volume, Full, 1e-4f);
    Music::Play(MusicTrack::Arena, 0.5f);
    Wait(0.25f);
    // Halfway through the fade, both tracks are at half of their own volume: 0.275 for Lobby and
    // 0.1375 for Arena, whose full volume is 0.275.
    EXPECT_NEAR(Lobby.Volume, Full / 2, 0.02f);
    EXPECT_NEAR(Arena.Volume, Full * 0.5f / 2, 0.02f);
    Wait(0.3f);
    EXPECT_FALSE(Lobby.IsPlaying());
    EXPECT_NEAR(Arena.Volume, Full * 0.5f, 1e-4f);
    Music::Play(MusicTrack::Arena, 0); // has no effect, because this track is already playing
    Frame();
    EXPECT_NEAR(Arena.Volume, Full * 0.5f, 1e-4f);
    Music::Stop();
    Wait(1.1f);
    EXPECT_FALSE(Arena.IsPlaying());
    EXPECT_EQ(Music::Current(), MusicTrack::None);
}

TEST_F(MusicTracks, FadeOutForAnUnreadableTrack) {
    Music::Play(MusicTrack::Final, 0.1f);
    // Forces the loading to fail now, so that the fade does not depend on when it would happen in
    // the background.
    AudioKit::MusicClip(MusicTrack::Final)->LoadNow();
    Wait(0.2f);
    EXPECT_FALSE(Lobby.IsPlaying());
    Music::Play(MusicTrack::Lobby, 0.1f);
    Wait(0.2f);
    EXPECT_EQ(Playing().size(), 0u);
    // Either source may have been taken for the new start, so the louder one is checked.
    EXPECT_NEAR(std::max(Lobby.Volume, Arena.Volume), Full, 1e-4f);
}

TEST_F(MusicTracks, AreMuffledBehindAPopup) {
    Music::SetMuffled(true);
    Wait(0.27f);
    // Muffling multiplies the volume by 0.55, the same number as the normal volume by coincidence:
    // 0.55 * 0.55 = 0.3025.
    EXPECT_NEAR(Lobby.Volume, Full * 0.55f, 1e-4f);
    EXPECT_TRUE(Lobby.LowPass);
    EXPECT_NEAR(Lobby.Cutoff, 900, 1);
    Music::SetMuffled(false);
    Wait(0.27f);
    EXPECT_NEAR(Lobby.Volume, Full, 1e-4f);
    EXPECT_FALSE(Lobby.LowPass);
}

TEST_F(MusicTracks, AreQuieterDuringAJingle) {
    // The jingle lasts two seconds and lowers the music to 0.28 of its volume for that time. The
    // check after 0.2 + 1.7 = 1.9 seconds still finds it low, and the one at 2.6 seconds finds it
    // restored.
    Sfx::Play(SfxId::Win, 1, 0.5f); // one second of sound, played at half speed
    Wait(0.2f);
    EXPECT_NEAR(Lobby.Volume, Full * 0.28f, 1e-4f);
    Music::Duck(0.8f, 1); // weaker and shorter, so it changes nothing
    Wait(1.7f);
    EXPECT_NEAR(Lobby.Volume, Full * 0.28f, 1e-4f);
    Wait(0.7f);
    EXPECT_NEAR(Lobby.Volume, Full, 1e-4f);
    Music::Duck(0.5f, 10);
    Wait(0.2f);
    // A duck to full volume with no duration ends the one before it, which would have lasted ten
    // seconds.
    Music::Duck(1, 0);
    Wait(0.5f);
    EXPECT_NEAR(Lobby.Volume, Full, 1e-4f);
}

TEST_F(MusicTracks, ContinueWhereTheyStoppedWhenSwitchedOnAgain) {
    GameSettings::SetMusic(false);
    Wait(1.1f);
    EXPECT_FALSE(Lobby.IsPlaying());
    // The position is read after the source has stopped, and the half second that follows must not
    // change it.
    const float place = Lobby.Position();
    Wait(0.5f);
    GameSettings::SetMusic(true);
    Wait(0.05f);
    EXPECT_TRUE(Lobby.IsPlaying());
    // The clip lasts one second and repeats, so the expected place wraps around: from 0.98, it
    // would be 0.03.
    EXPECT_NEAR(Lobby.Position(), std::fmod(place + 0.05f, 1.0f), 0.03f);
}
} // namespace
