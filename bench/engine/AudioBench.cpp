#include "engine/audio/AudioSource.h"
#include "engine/base/Statics.h"
#include "engine/scene/SceneObject.h"

#include <array>
#include <benchmark/benchmark.h>

namespace {
std::unique_ptr<AudioClip> Noise(const char* name, int channels) {
    std::vector<float> samples(static_cast<std::size_t>(AudioMixer::Rate * 2 * channels));
    std::uint32_t seed = 1;
    for (float& sample : samples) {
        seed = seed * 1664525 + 1013904223;
        sample = static_cast<float>(seed >> 8) / 16777216.0f * 0.2f - 0.1f;
    }
    return std::make_unique<AudioClip>(name, std::move(samples), channels, AudioMixer::Rate);
}

// The busiest moment in the game: 20 sound effects at different pitches, and a crossfade between two muffled pieces of
// music. "share" is the processor time per second of sound: 0.01 means one per cent of a core.
void MixTwentyEffectsAndTwoPiecesOfMusic(benchmark::State& state) {
    const auto effect = Noise("effect", 1), music = Noise("music", 2);
    for (int voice = 0; voice < 22; ++voice) {
        AudioSource& source = SceneObject::Create("Voice").Add<AudioSource>();
        source.LowPass = voice < 2;
        source.Cutoff = 900;
        source.Loop = true;
        source.Pitch = voice < 2 ? 1 : 0.9f + 0.01f * static_cast<float>(voice);
        source.SetClip(voice < 2 ? *music : *effect);
        source.Play();
    }
    std::array<float, 192 * 2> buffer;
    for (auto _ : state) {
        AudioMixer::Render(buffer.data(), 192);
        benchmark::DoNotOptimize(buffer);
    }
    const double heard = static_cast<double>(state.iterations()) * 192 / AudioMixer::Rate;
    state.counters["share"] = benchmark::Counter(heard, benchmark::Counter::kIsRate | benchmark::Counter::kInvert);
    Statics::ResetAll();
}
BENCHMARK(MixTwentyEffectsAndTwoPiecesOfMusic);
} // namespace
