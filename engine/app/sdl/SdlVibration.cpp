/*
 * Drives a vibration motor through SDL: Open starts the haptic subsystem, takes the first device
 * that can rumble, and leaves both to the returned object, whose destructor gives them back.
 */
#include "engine/app/Vibration.h"

#include <SDL.h>
#include <stdexcept>

namespace {
class SdlVibration final : public Vibration {
public:
    explicit SdlVibration(SDL_Haptic* opened) : motor(opened) {}
    ~SdlVibration() override {
        // The device must be closed while its subsystem still runs.
        SDL_HapticClose(motor);
        SDL_QuitSubSystem(SDL_INIT_HAPTIC);
    }
    SdlVibration(const SdlVibration&) = delete;
    SdlVibration& operator=(const SdlVibration&) = delete;

    bool Play(Effect) override { return false; }
    void Pulse(int milliseconds, int strength) override {
        // Maps a strength of 0..255 to the 0..1 that SDL expects: 51 gives 0.2.
        const float share = static_cast<float>(strength) / 255;
        if (SDL_HapticRumblePlay(motor, share, static_cast<Uint32>(milliseconds)) != 0)
            throw std::runtime_error(SDL_GetError());
    }

private:
    SDL_Haptic* motor;
};
} // namespace

std::unique_ptr<Vibration> Vibration::Open() {
    if (SDL_InitSubSystem(SDL_INIT_HAPTIC) != 0) throw std::runtime_error(SDL_GetError());
    for (int index = 0; index < SDL_NumHaptics(); ++index) {
        SDL_Haptic* motor = SDL_HapticOpen(index);
        if (motor && SDL_HapticRumbleInit(motor) == 0) return std::make_unique<SdlVibration>(motor);
        // This device opens but can't rumble, so it is given back before the next one is tried.
        if (motor) SDL_HapticClose(motor);
    }
    SDL_QuitSubSystem(SDL_INIT_HAPTIC);
    return std::make_unique<NoVibration>();
}
