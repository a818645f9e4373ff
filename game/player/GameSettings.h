#pragma once

#include "engine/base/Event.h"

#include <string_view>

// Sound and vibration settings. They belong to the device, not to the player's profile.
namespace GameSettings {
inline constexpr std::string_view HapticsKey = "Quorbel.Haptics";
inline constexpr std::string_view MusicKey = "Quorbel.Music";
inline constexpr std::string_view SfxKey = "Quorbel.Sfx";
inline constexpr std::string_view MusicVolumeKey = "Quorbel.MusicVolume";
inline constexpr std::string_view SfxVolumeKey = "Quorbel.SfxVolume";

bool Haptics();
bool Music();
bool SoundEffects();
float MusicVolume(); // volumes are in the range 0..1
float SfxVolume();
void SetHaptics(bool on);
void SetMusic(bool on);
void SetSoundEffects(bool on);
void SetMusicVolume(float level);
void SetSfxVolume(float level);

void Set(std::string_view key, int value);
void SetLevel(std::string_view key, float value);
extern Event<> Changed;
void ResetStatics();
} // namespace GameSettings
