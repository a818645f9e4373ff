#include "engine/audio/AudioDevice.h"
#include "engine/audio/AudioMixer.h"
#include "engine/base/Log.h"

#include <SDL.h>
#include <fmt/format.h>

namespace {
// Frames asked for at a time: 4 ms. While one buffer is heard the next is mixed, so a sound reaches
// the device 4 to 8 ms after Play.
constexpr int BufferFrames = 192;

class SdlAudio final : public AudioDevice {
public:
    explicit SdlAudio(SDL_AudioDeviceID opened) : device(opened) { SetPaused(false); }
    ~SdlAudio() override {
        SDL_CloseAudioDevice(device);
        SDL_QuitSubSystem(SDL_INIT_AUDIO);
    }
    SdlAudio(const SdlAudio&) = delete;
    SdlAudio& operator=(const SdlAudio&) = delete;

    void SetPaused(bool paused) override { SDL_PauseAudioDevice(device, paused); }

private:
    SDL_AudioDeviceID device;
};

void SDLCALL Fill(void*, Uint8* stream, int bytes) {
    AudioMixer::Render(reinterpret_cast<float*>(stream), bytes / static_cast<int>(2 * sizeof(float)));
}
} // namespace

std::unique_ptr<AudioDevice> AudioDevice::Open() {
    SDL_AudioSpec wanted{};
    wanted.freq = AudioMixer::Rate;
    wanted.format = AUDIO_F32SYS;
    wanted.channels = 2;
    wanted.samples = BufferFrames;
    wanted.callback = Fill;
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) == 0) {
        // Without leave to change anything, the library converts to what the device takes.
        if (const SDL_AudioDeviceID device = SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0))
            return std::make_unique<SdlAudio>(device);
        SDL_QuitSubSystem(SDL_INIT_AUDIO);
    }
    Log::Warning(fmt::format("[Audio] no loudspeaker, playing on in silence: {}", SDL_GetError()));
    return nullptr;
}
