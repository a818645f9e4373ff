#include "engine/audio/AudioDevice.h"
#include "engine/audio/AudioMixer.h"
#include "engine/base/Clock.h"
#include "engine/base/Log.h"

#include <SDL.h>
#include <fmt/format.h>

namespace {
// Frames per audio buffer: 4 ms. While one buffer plays, the next is mixed, so it is heard 4 to 8 ms after Play.
constexpr int BufferFrames = 192;
constexpr double TryAgain = 2; // seconds between two attempts to open another device

void SDLCALL Fill(void*, Uint8* stream, int bytes) {
    AudioMixer::RenderLive(reinterpret_cast<float*>(stream), bytes / static_cast<int>(2 * sizeof(float)));
}

// Returns 0 when there is no audio device.
SDL_AudioDeviceID OpenDevice() {
    SDL_AudioSpec wanted{};
    wanted.freq = AudioMixer::Rate;
    wanted.format = AUDIO_F32SYS;
    wanted.channels = 2;
    wanted.samples = BufferFrames;
    wanted.callback = Fill;
    // SDL may not change the format (the last 0), so it converts the sound to what the device accepts.
    return SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0);
}

class SdlAudio final : public AudioDevice {
public:
    explicit SdlAudio(SDL_AudioDeviceID opened) : device(opened) { SetPaused(false); }
    ~SdlAudio() override {
        SDL_CloseAudioDevice(device);
        SDL_QuitSubSystem(SDL_INIT_AUDIO);
    }
    SdlAudio(const SdlAudio&) = delete;
    SdlAudio& operator=(const SdlAudio&) = delete;

    void SetPaused(bool on) override {
        paused = on;
        SDL_PauseAudioDevice(device, paused);
    }
    // Replaces an audio device that was unplugged. Until another one is found, the old one goes on consuming sound.
    void Step() override {
        if (SDL_GetAudioDeviceStatus(device) != SDL_AUDIO_STOPPED || Clock::RealTime() < nextTry) return;
        nextTry = Clock::RealTime() + TryAgain;
        const SDL_AudioDeviceID other = OpenDevice(); // still paused
        if (other == 0) return;
        SDL_CloseAudioDevice(device);
        device = other;
        SetPaused(paused);
    }

private:
    SDL_AudioDeviceID device;
    bool paused = false;
    double nextTry = 0;
};
} // namespace

std::unique_ptr<AudioDevice> AudioDevice::Open() {
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) == 0) {
        if (const SDL_AudioDeviceID device = OpenDevice()) return std::make_unique<SdlAudio>(device);
        SDL_QuitSubSystem(SDL_INIT_AUDIO);
    }
    Log::Warning(fmt::format("[Audio] no loudspeaker, playing on in silence: {}", SDL_GetError()));
    return nullptr;
}
