#include "tools/sound/Loudness.h"

#include <ebur128.h>
#include <memory>

namespace {
constexpr std::size_t Step = Rate / 100; // frames between two measurements when searching for the loudest part

struct Meter {
    Meter(int channels, int mode) : state(ebur128_init(static_cast<unsigned>(channels), Rate, mode)) {}
    ~Meter() { ebur128_destroy(&state); }
    Meter(const Meter&) = delete;
    Meter& operator=(const Meter&) = delete;

    ebur128_state* state;
};
} // namespace

double Loudness::Whole(const Wave& wave, int channels) {
    const Meter meter(channels, EBUR128_MODE_I);
    ebur128_add_frames_float(meter.state, wave.data(), wave.size() / static_cast<std::size_t>(channels));
    double loudness = 0;
    ebur128_loudness_global(meter.state, &loudness);
    return loudness;
}

double Loudness::Loudest(const Wave& wave, int channels, int milliseconds) {
    const Meter meter(channels, EBUR128_MODE_M);
    const auto width = static_cast<std::size_t>(channels);
    Wave all = wave;
    all.resize(wave.size() + width * static_cast<std::size_t>(milliseconds) * Rate / 1000);
    double loudest = -200;
    for (std::size_t at = 0; at + Step * width <= all.size(); at += Step * width) {
        ebur128_add_frames_float(meter.state, all.data() + at, Step);
        double now = 0;
        ebur128_loudness_window(meter.state, static_cast<unsigned long>(milliseconds), &now);
        loudest = std::max(loudest, now);
    }
    return loudest;
}
