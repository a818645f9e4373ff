#pragma once

#include <cstdint>
#include <memory>
#include <string_view>

class AudioDevice;
struct AudioVoice;

// Each group has its own volume, a mixer parameter in decibels: "MusicVolume", "SfxVolume" and "UiVolume".
enum class AudioGroup : std::uint8_t { Music, Sfx, Ui };

// Mixes the sounds of all sources. Volumes and other values change smoothly, within a few milliseconds. A limiter keeps
// loud moments below full scale without distortion.
namespace AudioMixer {
constexpr int Rate = 48000;    // frames per second, each with a left and a right sample
constexpr float Silence = -80; // in decibels; this and anything below is completely silent

// Returns false if there is no such parameter. Sources take over the new value in the next frame.
bool SetParameter(std::string_view name, float decibels);
float Parameter(std::string_view name); // 0 if there is no such parameter
// Overall volume, 0..1.
void SetListenerVolume(float volume);
float ListenerVolume();

// Opens the loudspeaker. If there is none, opens a silent device, so that sounds still advance.
void Open();
void Open(std::unique_ptr<AudioDevice> device); // without a device, sounds advance only by calls of Render
// Call this when the app goes to the background or comes back.
void SetPaused(bool paused);
// Called by the frame loop once a frame.
void Step();

// Writes the next frames of sound, left and right samples in turn. A loudspeaker calls RenderLive on its own thread.
// RenderLive never waits, so music that is not decoded in time pauses. Tests, captures and silent devices call Render,
// which waits for the decoder and therefore gives repeatable results.
void Render(float* into, int frames);
void RenderLive(float* into, int frames);

void ResetStatics();

// Functions for AudioSource.
float GroupVolume(AudioGroup group); // linear factor that includes the listener's volume
// Returns a free voice, for the source to set up and start. When too many are playing, the least important one fades
// out to make room; if all of them are more important, returns null.
AudioVoice* FindVoice(const void* owner, int priority);
} // namespace AudioMixer
