/*
 * Feeds AudioKit a bank with deliberate mistakes and checks what it keeps, then tests volumes, the
 * cash sound and the command line options for silence and export. Start sets the options before
 * the game begins, because they are read while the audio is set up. One test skips Start to see
 * how the game copes without a bank.
 */
#include "engine/audio/AudioListener.h"
#include "engine/base/CommandLine.h"
#include "engine/base/Log.h"
#include "game/player/GameSettings.h"
#include "game/player/PlayerWallet.h"
#include "game/scene/sound/Sfx.h"
#include "tests/game/scene/SoundStage.h"

namespace {
// Every entry tests a rule. Coin appears twice, and the later one with two clips counts. "Coyn" is
// no known name, so its number is used, and "18" is a number in place of a name. "Nobody" has
// neither and is dropped. Dash has no clips and Arena no clip, so neither can be found.
constexpr std::string_view Bank = R"({"Mixer": "Main",
    "Sfx": [{"Name": "Coin", "Id": 3, "Clips": ["Old"]},
            {"Name": "Coyn", "Id": 17, "Clips": ["A"]},
            {"Name": "18", "Clips": ["A"]},
            {"Name": "Nobody", "Clips": ["A"]},
            {"Name": "Dash", "Clips": []},
            {"Name": "Purchase", "Clips": ["B"]},
            {"Name": "Coin", "Clips": ["A", "B"]}],
    "Music": [{"Name": "Lobby", "Clip": "Lobby"}, {"Name": "Arena"}]})";

struct SoundKit : SoundStage {
    void Start(std::vector<std::string> options = {}) {
        CommandLine::Set(std::move(options));
        ShipBank(Bank, {"Sounds/Old", "Sounds/A", "Sounds/B", "Music/Lobby"});
        Begin();
        Frame();
    }
};

TEST_F(SoundKit, FindsEntriesByNameOrNumberAndPrefersTheLast) {
    Log::Recorder log;
    Start();
    ASSERT_TRUE(AudioKit::Entry(SfxId::Coin));
    EXPECT_EQ(AudioKit::Entry(SfxId::Coin)->Clips.size(), 2u);
    EXPECT_TRUE(AudioKit::Entry(SfxId::Gem)); // found by its number, because its name in the bank is unknown
    EXPECT_TRUE(AudioKit::Entry(SfxId::Xp));
    EXPECT_FALSE(AudioKit::Entry(SfxId::TabSwitch));
    EXPECT_FALSE(AudioKit::Entry(SfxId::Dash)); // the entry of this sound has no clips
    EXPECT_FALSE(AudioKit::MusicClip(MusicTrack::Arena));
    // The four effects are Coin, Gem, Xp and Purchase, with 2 + 1 + 1 + 1 clips.
    EXPECT_EQ(log.Count("Ses bankası yüklendi: 4 efekt (5 klip), 1 müzik, mixer Main"), 1);
}

TEST_F(SoundKit, GivesTheMixerThePlayersVolumes) {
    Start();
    GameSettings::SetMusicVolume(0.5f);
    GameSettings::SetSfxVolume(0.25f);
    // Volumes are converted to decibels: 20 * log10(0.5) is -6.02 and 20 * log10(0.25) is -12.04.
    // The interface follows the volume of the sound effects.
    EXPECT_NEAR(AudioMixer::Parameter("MusicVolume"), -6.02f, 0.01f);
    EXPECT_NEAR(AudioMixer::Parameter("SfxVolume"), -12.04f, 0.01f);
    EXPECT_NEAR(AudioMixer::Parameter("UiVolume"), -12.04f, 0.01f);
    GameSettings::SetMusic(false);
    GameSettings::SetSoundEffects(false);
    // Silence would be minus infinity in decibels, so -80 stands for off.
    EXPECT_EQ(AudioMixer::Parameter("MusicVolume"), -80);
    EXPECT_EQ(AudioMixer::Parameter("UiVolume"), -80);
}

TEST_F(SoundKit, PlaysACashSoundOnlyWhenMoneyIsSpent) {
    Start();
    // The two numbers are the balance before and after. A rise from 20 to 70 is silent, and the
    // fall from 70 to 50 plays the clip of Purchase.
    PlayerWallet::Changed(Currency::Damla, 20, 70);
    EXPECT_EQ(Playing().size(), 0u);
    PlayerWallet::Changed(Currency::Damla, 70, 50);
    ASSERT_EQ(Playing().size(), 1u);
    EXPECT_EQ(Playing().front()->Clip()->Name(), "B");
}

TEST_F(SoundKit, IsSilentWithTheNoSoundOption) {
    Start({"quorbel", "-nosound"});
    // Even a change of the settings must not raise the volume again.
    GameSettings::SetMusicVolume(1);
    Sfx::Play(SfxId::Coin);
    Music::Play(MusicTrack::Lobby, 0);
    Wait(0.2f);
    EXPECT_EQ(Playing().size(), 0u);
    EXPECT_EQ(AudioMixer::ListenerVolume(), 0);
    EXPECT_EQ(AudioMixer::Parameter("MusicVolume"), -80);
    EXPECT_FALSE(Source("Music1").IsPlaying());
}

TEST_F(SoundKit, WorksWithoutABank) {
    Log::Recorder log;
    SceneObject& game = SceneObject::Create("Game");
    AudioKit::Init(game);
    AudioKit::Init(game); // the second call does nothing
    EXPECT_EQ(game.ChildCount(), 1);
    EXPECT_TRUE(AudioKit::Failed());
    EXPECT_EQ(log.Count("Ses bankası bulunamadı"), 1);
    Sfx::Play(SfxId::Coin);
    Music::Play(MusicTrack::Lobby);
    // With no bank there is nothing to wait for, so the task must be done at once and not after
    // its 8 seconds.
    const Task<> waiting = AudioKit::WaitReady(8);
    EXPECT_TRUE(waiting.Done());
    Wait(0.1f);
    // The requested track is remembered even though nothing can play it.
    EXPECT_EQ(Music::Current(), MusicTrack::Lobby);
    EXPECT_FALSE(Source("Music1").IsPlaying());
}

TEST_F(SoundKit, CanExportEveryClip) {
    const TemporaryFolder out;
    Log::Recorder log;
    Start({"quorbel", "-audiodump", (out / "dump/all").string()});
    // Five clips of effects and one of music. A and B are used by several entries, but each has
    // just one file.
    EXPECT_EQ(log.Count("(6 klip)"), 1);
    for (const char* name : {"sfx_A.wav", "sfx_B.wav", "music_Lobby.wav"}) {
        AudioClip written(name, out / "dump/all" / name);
        ASSERT_TRUE(written.LoadNow()) << name;
        EXPECT_EQ(written.Frames(), AudioMixer::Rate);
        EXPECT_EQ(written.Channels(), 1);
        // Sample 30 of the shipped wave is 0.5 * sin(30 * 0.05).
        EXPECT_NEAR(written.Samples()[30], 0.5f * std::sin(1.5f), 1e-4f);
    }
    // A plain file now stands where a folder would be needed, so the export cannot create its
    // path. It has to log this and not throw.
    out.Put("file", "in the way");
    AudioKit::Dump(out / "file/inside");
    EXPECT_EQ(log.Count("Ses dökümü yazılamadı"), 1);
}
} // namespace
