#pragma once

#include "engine/base/Task.h"
#include "game/scene/sound/AudioBank.h"

#include <filesystem>

class AudioDriver;
class SceneObject;

// Starts the game's sound and gives access to its sound bank. Without a bank, everything stays silent.
namespace AudioKit {
inline constexpr float SfxVolume = 0.9f; // factor for every effect
inline constexpr float MusicVolume = 0.55f;

void Init(SceneObject& parent);
bool Ready();  // whether the sound bank is loaded
bool Failed(); // whether the sound bank is missing or broken
bool Muted();  // by the options "-nosound" and "-server"
AudioDriver* Driver();
AudioGroup SfxGroup();
AudioGroup UiGroup();

const AudioBank::SfxEntry* Entry(SfxId id); // null when the bank has no such sound
const AudioBank::MusicEntry* MusicEntry(MusicTrack track);
AudioClip* MusicClip(MusicTrack track);
// A random clip of the entry, but never the same one twice in a row if there are others.
AudioClip& PickClip(const AudioBank::SfxEntry& entry);

// Sends the player's volume settings to the mixer.
void ApplySettings();
float LinearToDb(float level);
// Waits until the lobby music can play, but not longer than the timeout in seconds.
Task<> WaitReady(float timeout);

// Writes every clip to a WAV file.
void Dump(const std::filesystem::path& folder);
bool WriteWav(AudioClip* clip, const std::filesystem::path& file); // false when there is nothing to write
void ResetStatics();
} // namespace AudioKit
