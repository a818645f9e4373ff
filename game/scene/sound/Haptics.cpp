#include "game/scene/sound/Haptics.h"

#include "engine/app/Device.h"
#include "engine/app/Vibration.h"
#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/base/Statics.h"
#include "game/player/GameSettings.h"

#include <fmt/format.h>
#include <optional>

namespace {
// Shortest time between vibrations. A light one keeps its distance from any other, a strong one only from strong ones.
constexpr double LightGap = 0.05, StrongGap = 0.12; // seconds

struct Pulse {
    int Milliseconds, Strength;
    std::optional<Vibration::Effect> Effect; // the device's built-in effect, if it has one
};
constexpr Pulse Pulses[] = {
    {12, 60, Vibration::Effect::Tick},         // Selection
    {18, 110, Vibration::Effect::Click},       // Light
    {28, 170, Vibration::Effect::Click},       // Medium
    {45, 255, Vibration::Effect::HeavyClick},  // Heavy
    {30, 200, Vibration::Effect::DoubleClick}, // Success
    {40, 220, Vibration::Effect::HeavyClick},  // Warning
    {70, 255, std::nullopt},                   // Failure
};
static_assert(std::size(Pulses) == static_cast<std::size_t>(Haptics::Kind::Failure) + 1);

struct State {
    Haptics::Output* Output = nullptr;
    std::unique_ptr<Vibration> Motor; // opened at the first vibration
    double LastLight = -10, LastStrong = -10;
    bool Failed = false;
};
State state;
const Statics::Entry reset{&Haptics::ResetStatics};

Vibration& Motor() {
    if (state.Motor) return *state.Motor;
    try {
        state.Motor = Vibration::Open();
    } catch (const std::exception& error) {
        Log::Warning(fmt::format("[Quorbel] Titreşim servisi alınamadı: {}", error.what()));
        state.Motor = std::make_unique<NoVibration>();
    }
    return *state.Motor;
}
} // namespace

void Haptics::Attach(Output* output) { state.Output = output; }
void Haptics::Use(std::unique_ptr<Vibration> motor) { state.Motor = std::move(motor); }

void Haptics::Play(Kind kind) {
    if (state.Output) return state.Output->Play(kind);
    // Not on desktops, where a gamepad would shake with every tap.
    if (!Device::Facts().IsMobile || !GameSettings::Haptics()) return;
    const double now = Clock::UnscaledTime();
    const bool light = kind == Kind::Selection || kind == Kind::Light;
    double& last = light ? state.LastLight : state.LastStrong;
    if (now - last < (light ? LightGap : StrongGap)) return;
    last = state.LastLight = now;

    const Pulse& pulse = Pulses[static_cast<std::size_t>(kind)];
    Vibration& motor = Motor();
    try {
        if (!pulse.Effect || !motor.Play(*pulse.Effect)) motor.Pulse(pulse.Milliseconds, pulse.Strength);
    } catch (const std::exception& error) {
        if (!state.Failed) Log::Warning(fmt::format("[Quorbel] Titreşim çalmadı: {}", error.what()));
        state.Failed = true;
    }
}

void Haptics::ResetStatics() { state = {}; }
