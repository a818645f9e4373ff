#include "engine/audio/AudioMixer.h"

#include "engine/audio/AudioDevice.h"
#include "engine/audio/AudioVoice.h"
#include "engine/base/Clock.h"
#include "engine/base/Math.h"
#include "engine/base/Statics.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace {
constexpr int MostVoices = 48;    // sounds that can play at the same time
constexpr int LeavingVoices = 16; // additional voices for sounds that are fading out
constexpr float Highest = 20;     // highest group volume in decibels
constexpr float LongestStep = 1;  // longest step in seconds by which unheard sounds advance per frame

struct Group {
    std::string_view Parameter;
    float Decibels = 0;
};

// The limiter lowers the volume immediately at loud moments, and raises it again slowly. Quiet sound stays unchanged.
class Limiter {
public:
    void Apply(float& left, float& right) {
        const float peak = std::max(std::abs(left), std::abs(right));
        if (!(peak < 1e6f)) { // drop broken samples, which would silence everything after them
            left = right = 0;
            return;
        }
        loudest = std::max({peak, Knee, loudest * Release});
        if (loudest == Knee) return;
        // The limited peak, always below 1.
        const float allowed = 1 - (1 - Knee) * (1 - Knee) / (loudest + 1 - 2 * Knee);
        left *= allowed / loudest;
        right *= allowed / loudest;
    }

private:
    static constexpr float Knee = 0.8f;
    static constexpr float Release = 0.9998f; // factor per sound frame; the volume is half restored after 70 ms
    float loudest = Knee;
};

struct State {
    std::array<Group, 3> Groups{{{"MusicVolume"}, {"SfxVolume"}, {"UiVolume"}}};
    float ListenerVolume = 1;
    std::array<AudioVoice, MostVoices + LeavingVoices> Voices;
    Limiter Last;
    // Must be the last member, so that the device stops requesting sound before the voices are destroyed.
    std::unique_ptr<AudioDevice> Device;
};
std::unique_ptr<State> state = std::make_unique<State>();

Group* FindGroup(std::string_view parameter) {
    for (Group& group : state->Groups)
        if (group.Parameter == parameter) return &group;
    return nullptr;
}

// An audio device without output. It advances with the game's frames instead of real time, so that sounds end at the
// right moment in captures.
class SilentDevice final : public AudioDevice {
public:
    void SetPaused(bool on) override { paused = on; }
    void Step() override {
        if (paused) return;
        due += static_cast<double>(std::min(Clock::UnscaledDelta(), LongestStep)) * AudioMixer::Rate;
        std::array<float, 2048> unheard;
        while (due >= 1) {
            const int frames = static_cast<int>(std::min(due, unheard.size() / 2.0));
            AudioMixer::Render(unheard.data(), frames);
            due -= frames;
        }
    }

private:
    double due = 0; // sound frames that are still to be rendered
    bool paused = false;
};

void Mix(float* into, int frames, bool mayWait) {
    while (frames > 0) {
        const int count = std::min(frames, AudioVoice::MostFrames);
        std::array<float, AudioVoice::MostFrames> left{}, right{};
        for (AudioVoice& voice : state->Voices)
            if (voice.Now == AudioVoice::Stage::Playing) voice.Mix(left.data(), right.data(), count, mayWait);
        for (std::size_t frame = 0; frame < static_cast<std::size_t>(count); ++frame) {
            state->Last.Apply(left[frame], right[frame]);
            *into++ = left[frame];
            *into++ = right[frame];
        }
        frames -= count;
    }
}

const Statics::Entry reset{&AudioMixer::ResetStatics};
} // namespace

std::unique_ptr<AudioDevice> AudioDevice::Silent() { return std::make_unique<SilentDevice>(); }

bool AudioMixer::SetParameter(std::string_view name, float decibels) {
    Group* group = FindGroup(name);
    if (group) group->Decibels = Clamp(decibels, Silence, Highest);
    return group != nullptr;
}

float AudioMixer::Parameter(std::string_view name) {
    const Group* group = FindGroup(name);
    return group ? group->Decibels : 0;
}

void AudioMixer::SetListenerVolume(float volume) { state->ListenerVolume = Clamp01(volume); }
float AudioMixer::ListenerVolume() { return state->ListenerVolume; }

float AudioMixer::GroupVolume(AudioGroup group) {
    const float decibels = state->Groups[static_cast<std::size_t>(group)].Decibels;
    return decibels > Silence ? state->ListenerVolume * std::pow(10.0f, decibels / 20) : 0;
}

void AudioMixer::Open() {
    auto device = AudioDevice::Open();
    Open(device ? std::move(device) : AudioDevice::Silent());
}

void AudioMixer::Open(std::unique_ptr<AudioDevice> device) {
    state->Device.reset(); // close the old device first: two must never request sound at the same time
    state->Device = std::move(device);
}

void AudioMixer::SetPaused(bool paused) {
    if (state->Device) state->Device->SetPaused(paused);
}

void AudioMixer::Step() {
    for (AudioVoice& voice : state->Voices) voice.Tidy();
    if (state->Device) state->Device->Step();
}

void AudioMixer::Render(float* into, int frames) { Mix(into, frames, true); }
void AudioMixer::RenderLive(float* into, int frames) { Mix(into, frames, false); }

AudioVoice* AudioMixer::FindVoice(const void* owner, int priority) {
    AudioVoice *free = nullptr, *least = nullptr;
    int playing = 0;
    for (AudioVoice& voice : state->Voices) {
        if (voice.Now != AudioVoice::Stage::Playing)
            free = &voice;
        else if (voice.Owner) {
            ++playing;
            if (!least || voice.Priority > least->Priority) least = &voice;
        }
    }
    if (!free || (playing >= MostVoices && least->Priority < priority)) return nullptr;
    if (playing >= MostVoices) least->Leave();
    free->Owner = owner;
    free->Priority = priority;
    return free;
}

void AudioMixer::ResetStatics() {
    state->Device.reset();
    state = std::make_unique<State>();
}
