/*
 * Stores decoded sound as floats or 16-bit integers and converts it between sample rates. Readers
 * get floats whatever the storage, with 16-bit values scaled to -1..1. A rate conversion first
 * builds a table of filter weights, then separates the channels, filters each one and interleaves
 * the results again in the storage type of the source. Sound decoded from a file is stored in 16
 * bits.
 */
#include "engine/audio/AudioSamples.h"

#include "engine/audio/AudioFile.h"
#include "engine/base/Math.h"

#include <algorithm>
#include <cmath>
#include <numeric>
#include <stdexcept>

namespace {
constexpr float ShortScale = 32768.0f;

// The 16-bit range is not symmetric: -1.0 becomes -32768, but 1.0 would become 32768, which does
// not fit and is clamped to 32767.
std::int16_t ToShort(float sample) {
    return static_cast<std::int16_t>(std::clamp(RoundToInt(sample * ShortScale), -32768, 32767));
}

// Converts sound to another rate. For each possible position of an output frame between two input frames, it stores the
// weights of the input frames around it.
struct Resampler {
    static constexpr int Reach = 16; // input frames on each side, more when the rate decreases

    // Dividing both rates by their greatest common divisor gives the number of distinct positions.
    // From 44100 to 48000 the divisor is 300, so there are 160 phases, and each output frame
    // advances by 147/160 of an input frame. Share is then 0.96 and half is 17, which makes 160
    // rows of 34 weights. Each value is computed from earlier ones, so the order of the members
    // matters.
    Resampler(int from, int to)
        : common(std::gcd(from, to)),
          phases(to / common),
          advance(from / common),
          share(std::min(1.0, static_cast<double>(to) / from) * 0.96),
          half(static_cast<int>(std::ceil(Reach / share))),
          weights(static_cast<std::size_t>(phases * half * 2)) {
        for (int phase = 0; phase < phases; ++phase) {
            float* row = &weights[Row(phase)];
            for (int tap = 0; tap < half * 2; ++tap) {
                // Distance from the output frame to this input frame. Tap half - 1 is the input
                // frame at or just before the output frame, so a row reaches half - 1 frames back
                // from there and half frames ahead.
                const double away = tap - (half - 1) - static_cast<double>(phase) / phases;
                const double angle = static_cast<double>(Pi) * away;
                // At distance 0 the quotient would be 0/0; its limit is share.
                const double wave = std::abs(away) < 1e-9 ? share : std::sin(angle * share) / angle;
                const double turn = angle / half; // angle for the Blackman window
                row[tap] = static_cast<float>(wave * (0.42 + 0.5 * std::cos(turn) + 0.08 * std::cos(2 * turn)));
            }
            // Makes the weights of each phase add up to 1. Otherwise a constant level would come
            // out slightly different from phase to phase.
            const float sum = std::accumulate(row, row + half * 2, 0.0f);
            for (int tap = 0; tap < half * 2; ++tap) row[tap] /= sum;
        }
    }
    // Rounds up, so that the end is not cut off: 100 frames from 44100 to 48000 give 16000/147,
    // which makes 109.
    std::int64_t Length(std::int64_t frames) const { return (frames * phases + advance - 1) / advance; }
    float At(std::int64_t frame, const std::vector<float>& wave) const {
        // From 44100 to 48000, output frame 10 lies at 1470/160, which is input frame 9 and phase
        // 30. The first tap is then frame -7, so the loop begins at tap 7. Frames beyond either
        // end of the sound count as silence.
        const std::int64_t first = frame * advance / phases - (half - 1);
        const float* row = &weights[Row(frame * advance % phases)];
        const std::int64_t begin = std::max<std::int64_t>(0, -first);
        const std::int64_t end = std::min<std::int64_t>(half * 2, static_cast<std::int64_t>(wave.size()) - first);
        float sum = 0;
        for (std::int64_t tap = begin; tap < end; ++tap) sum += row[tap] * wave[static_cast<std::size_t>(first + tap)];
        return sum;
    }

private:
    std::size_t Row(std::int64_t phase) const { return static_cast<std::size_t>(phase * half * 2); }

    int common, phases, advance;
    double share; // fraction of the input's frequency range that fits the output's rate
    int half;
    std::vector<float> weights;
};
} // namespace

std::int64_t AudioSamples::Frames() const {
    return std::visit([this](const auto& values) { return static_cast<std::int64_t>(values.size()) / Channels; },
                      Values);
}

void AudioSamples::Read(int channel, std::int64_t first, int count, float* into) const {
    const std::size_t start = static_cast<std::size_t>(first * Channels + channel);
    const std::size_t stride = static_cast<std::size_t>(Channels);
    if (const auto* floats = std::get_if<std::vector<float>>(&Values)) {
        const float* from = floats->data() + start;
        for (int frame = 0; frame < count; ++frame, from += stride) into[frame] = *from;
    } else {
        const std::int16_t* from = std::get<std::vector<std::int16_t>>(Values).data() + start;
        for (int frame = 0; frame < count; ++frame, from += stride) into[frame] = *from * (1 / ShortScale);
    }
}

std::vector<float> AudioSamples::Interleaved() const {
    if (const auto* floats = std::get_if<std::vector<float>>(&Values)) return *floats;
    const auto& shorts = std::get<std::vector<std::int16_t>>(Values);
    std::vector<float> all(shorts.size());
    std::transform(shorts.begin(), shorts.end(), all.begin(),
                   [](std::int16_t value) { return value * (1 / ShortScale); });
    return all;
}

AudioSamples AudioSamples::AtRate(int rate) const {
    Resampler resampler(Rate, rate);
    const std::int64_t frames = Frames(), length = resampler.Length(frames);
    AudioSamples made{.Channels = Channels, .Rate = rate};
    const auto fill = [&](auto& values, auto convert) {
        values.resize(static_cast<std::size_t>(length * Channels));
        std::vector<float> wave(static_cast<std::size_t>(frames));
        for (int channel = 0; channel < Channels; ++channel) {
            // The resampler needs the frames of one channel side by side, so each channel is
            // copied out first. The buffer is reused for the next channel.
            Read(channel, 0, static_cast<int>(frames), wave.data());
            for (std::int64_t frame = 0; frame < length; ++frame)
                values[static_cast<std::size_t>(frame * Channels + channel)] = convert(resampler.At(frame, wave));
        }
    };
    if (std::holds_alternative<std::vector<float>>(Values))
        fill(made.Values.emplace<std::vector<float>>(), [](float sample) { return sample; });
    else
        fill(made.Values.emplace<std::vector<std::int16_t>>(), ToShort);
    return made;
}

AudioSamples AudioSamples::FromFile(AudioFile& file, std::int64_t frames) {
    AudioSamples made{.Channels = file.Channels(), .Rate = file.Rate()};
    auto& values = made.Values.emplace<std::vector<std::int16_t>>(static_cast<std::size_t>(frames * made.Channels));
    // Read returns a number of samples, not frames, so it fits the size of the vector directly.
    values.resize(file.Read(values));
    values.shrink_to_fit(); // the header may have promised more frames
    if (values.empty()) throw std::runtime_error("no sound in it");
    return made;
}
