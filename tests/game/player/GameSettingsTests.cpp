/*
 * Checks that a setting is stored and announced when its value really changes, survives a restart
 * and is brought back into range when read.
 */
#include "game/player/GameSettings.h"

#include "engine/store/SettingsStore.h"
#include "tests/game/GameFolder.h"

#include <gtest/gtest.h>

TEST(GameSettings, AreStoredAndReportedOnlyWhenTheyChange) {
    const GameFolder game;
    int changes = 0;
    GameSettings::Changed.Add([&] { ++changes; });
    EXPECT_TRUE(GameSettings::Music());
    GameSettings::SetMusic(true);
    GameSettings::SetMusicVolume(1.00005f);
    EXPECT_EQ(changes, 0);
    EXPECT_FALSE(SettingsStore::Has(GameSettings::MusicKey));

    GameSettings::SetMusic(false);
    GameSettings::SetSfxVolume(0.5f);
    // A difference of 0.00009 is ignored, while the 0.0002 below counts as the third change.
    GameSettings::SetSfxVolume(0.50009f);
    EXPECT_EQ(changes, 2);
    GameSettings::SetSfxVolume(0.5002f);
    EXPECT_EQ(changes, 3);

    SettingsStore::ResetStatics(); // simulates a restart of the game
    EXPECT_FALSE(GameSettings::Music());
    EXPECT_TRUE(GameSettings::SoundEffects());
    EXPECT_FLOAT_EQ(GameSettings::SfxVolume(), 0.5002f);
    // Written past GameSettings, so the limit of 1 has to be applied when reading.
    SettingsStore::SetFloat(GameSettings::MusicVolumeKey, 3);
    EXPECT_EQ(GameSettings::MusicVolume(), 1);
}
