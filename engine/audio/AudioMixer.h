#pragma once

#include <cstdint>
#include <memory>
#include <string_view>

class AudioDevice;
struct AudioVoice;

// Each has its loudness, a parameter in decibels: "MusicVolume", "SfxVolume", "UiVolume".
enum class AudioGroup : std::uint8_t { Music, Sfx, Ui };

// Adds up what all sources play. What changes glides there within a few milliseconds, and however
// many play, the sum stays below full scale without harsh edges.
namespace AudioMixer {
constexpr int Rate = 48000;    // frames a second, two samples each
constexpr float Silence = -80; // decibels; this and less is nothing at all

// False when there is no such parameter. Sources follow with the next frame.
bool SetParameter(std::string_view name, float decibels);
float Parameter(std::string_view name); // 0 when there is none
// Of everything, 0..1.
void SetListenerVolume(float volume);
float ListenerVolume();

// Opens the loudspeaker or, where there is none, a silent device that keeps time.
void Open();
void Open(std::unique_ptr<AudioDevice> device); // none: only Render moves the sounds on
// The application went to the background, or came back.
void SetPaused(bool paused);
// The frame loop calls it once a frame.
void Step();

// The next frames, left and right in turn. A loudspeaker calls RenderLive on a thread of its own: that never waits, so
// a piece of music that is not decoded in time pauses. Tests, captures and silent devices call Render, which waits for
// it: the same steps give the same numbers.
void Render(float* into, int frames);
void RenderLive(float* into, int frames);

void ResetStatics();

// For AudioSource.
float GroupVolume(AudioGroup group); // linear, the listener's included
// A voice to fill and start. When too many play, the least important one fades out for it; none when all matter more.
AudioVoice* FindVoice(const void* owner, int priority);
} // namespace AudioMixer
