/*
 * Reads the settings straight from SettingsStore, with no copy held here. Both setters skip values
 * that change nothing; otherwise they store, save and then raise Changed, so listeners already
 * read the new value.
 */
#include "game/player/GameSettings.h"

#include "engine/base/Math.h"
#include "engine/base/Statics.h"
#include "engine/store/SettingsStore.h"

#include <cmath>

Event<> GameSettings::Changed;

namespace {
// A switch that was never stored counts as on, and so does any number but 0.
bool IsOn(std::string_view key) { return SettingsStore::Int(key, 1) != 0; }
float Level(std::string_view key) { return Clamp01(SettingsStore::Float(key, 1)); }

const Statics::Entry reset{&GameSettings::ResetStatics};
} // namespace

bool GameSettings::Haptics() { return IsOn(HapticsKey); }
bool GameSettings::Music() { return IsOn(MusicKey); }
bool GameSettings::SoundEffects() { return IsOn(SfxKey); }
float GameSettings::MusicVolume() { return Level(MusicVolumeKey); }
float GameSettings::SfxVolume() { return Level(SfxVolumeKey); }

void GameSettings::SetHaptics(bool on) { Set(HapticsKey, on); }
void GameSettings::SetMusic(bool on) { Set(MusicKey, on); }
void GameSettings::SetSoundEffects(bool on) { Set(SfxKey, on); }
void GameSettings::SetMusicVolume(float level) { SetLevel(MusicVolumeKey, level); }
void GameSettings::SetSfxVolume(float level) { SetLevel(SfxVolumeKey, level); }

void GameSettings::Set(std::string_view key, int value) {
    // The default must match the one in IsOn(): switching on an unset key then writes nothing.
    if (SettingsStore::Int(key, 1) == value) return;
    SettingsStore::SetInt(key, value);
    SettingsStore::Save();
    Changed();
}

void GameSettings::SetLevel(std::string_view key, float value) {
    constexpr float noise = 0.0001f; // volume changes below this are ignored: the slider was only touched
    const float level = Clamp01(value);
    // Compares with the stored value before clamping: a stored 1.5 is rewritten as 1, while a move
    // from 0.5 to 0.50005 is dropped.
    if (std::abs(SettingsStore::Float(key, 1) - level) < noise) return;
    SettingsStore::SetFloat(key, level);
    SettingsStore::Save();
    Changed();
}

void GameSettings::ResetStatics() { Changed.Clear(); }
