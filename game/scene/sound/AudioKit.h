#pragma once

#include "engine/base/Task.h"
#include "game/scene/sound/AudioBank.h"

#include <filesystem>

class AudioDriver;
class SceneObject;

// Starts the sound of the game, once, and answers for its bank. Without a bank all stays silent.
namespace AudioKit {
inline constexpr float SfxVolume = 0.9f; // of every effect
inline constexpr float MusicVolume = 0.55f;

void Init(SceneObject& parent);
bool Ready();  // the bank is there
bool Failed(); // it is missing
bool Muted();  // by "-nosound", or because nobody sits in front of a server
AudioDriver* Driver();
AudioGroup SfxGroup();
AudioGroup UiGroup();

const AudioBank::SfxEntry* Entry(SfxId id); // none when the bank has nothing for it
const AudioBank::MusicEntry* MusicEntry(MusicTrack track);
AudioClip* MusicClip(MusicTrack track);
// One by chance, but never the last one again when there are others.
AudioClip& PickClip(const AudioBank::SfxEntry& entry);

// The player's volumes go to the mixer.
void ApplySettings();
float LinearToDb(float level);
// Until the lobby's music can play, or so many seconds.
Task<> WaitReady(float timeout);

// Every clip as a WAV file.
void Dump(const std::filesystem::path& folder);
bool WriteWav(AudioClip* clip, const std::filesystem::path& file); // false: there is nothing to write
void ResetStatics();
} // namespace AudioKit
