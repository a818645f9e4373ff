#include "engine/audio/AudioVoice.h"

#include "engine/audio/AudioMixer.h"
#include "engine/base/Math.h"

#include <algorithm>
#include <cmath>

namespace {
constexpr int GlideFrames = AudioMixer::Rate / 200; // duration of a volume change: 5 ms
constexpr int FilterFrames = 16;                    // frames between two steps of a changing cutoff
constexpr float FilterGlide = 0.16f;                // fraction of the remaining change that each step makes
constexpr float Quiet = 1e-15f;                     // smaller values become 0: some processors are slow with them

// Buffers for the mixing thread, with a row per channel: frames as they are in the clip, and at the voice's pitch.
struct {
    std::array<std::array<float, AudioVoice::MostFrames * AudioVoice::HighestPitch + 8>, 2> Clip;
    std::array<std::array<float, AudioVoice::MostFrames>, 2> Stretched;
} room;

// Interpolates between b and c with a smooth curve. Place is the position between them, from 0 to 1.
float Between(float a, float b, float c, float d, float place) {
    const float slope = 0.5f * (c - a);
    const float bend = a - 2.5f * b + 2 * c - 0.5f * d;
    const float twist = 0.5f * (d - a) + 1.5f * (b - c);
    return ((twist * place + bend) * place + slope) * place + b;
}
} // namespace

// Glide

void Glide::To(float value) {
    if (value == target) return;
    step = (Now() - value) / GlideFrames;
    target = value;
    left = GlideFrames;
}

void Glide::Mix(const float* wave, float* into, int frames) {
    int frame = 0;
    for (; frame < frames && left > 0; ++frame, --left) into[frame] += wave[frame] * Now();
    for (; frame < frames; ++frame) into[frame] += wave[frame] * target;
}

// LowPassFilter

void LowPassFilter::Apply(std::array<float*, 2> waves, int channels, int frames, float hertz) {
    for (int done = 0, count; done < frames; done += count) {
        if (cutoff != hertz) {
            cutoff *= std::pow(hertz / cutoff, FilterGlide);
            if (std::abs(cutoff / hertz - 1) < 0.01f) cutoff = hertz;
        }
        count = cutoff == hertz ? frames - done : std::min(FilterFrames, frames - done);
        const float warped = std::tan(Pi * cutoff / AudioMixer::Rate);
        const float whole = 1 / (1 + warped * (warped + std::numbers::sqrt2_v<float>));
        for (int channel = 0; channel < channels; ++channel) {
            float* wave = waves[static_cast<std::size_t>(channel)] + done;
            auto& [swing, level] = memory[static_cast<std::size_t>(channel)];
            if (cutoff == Open) { // the filter is off: only keep its state up to date
                swing = 0;
                level = wave[count - 1];
                continue;
            }
            for (int frame = 0; frame < count; ++frame) {
                const float push = wave[frame] - level;
                const float band = whole * (swing + warped * push);
                const float low = level + warped * band;
                swing = 2 * band - swing;
                level = 2 * low - level;
                wave[frame] = low;
            }
            if (std::abs(swing) < Quiet) swing = 0;
            if (std::abs(level) < Quiet) level = 0;
        }
    }
}

// AudioVoice

void AudioVoice::Start(AudioFeed clip, double frame) {
    sound = std::move(clip);
    position = frame;
    Heard = frame;
    // Fade in when starting in the middle of a clip, to avoid a click. A clip's beginning plays as it is.
    leftGain = Glide(frame > 0 ? 0 : Wish.Left.load());
    rightGain = Glide(frame > 0 ? 0 : Wish.Right.load());
    lowPass = LowPassFilter(Wish.Cutoff);
    Wish.Leave = false;
    Now = Stage::Playing;
}

void AudioVoice::Leave() {
    Owner = nullptr;
    Wish.Leave = true;
}

void AudioVoice::Tidy() {
    if (Now != Stage::Done) return;
    sound = {};
    Now = Stage::Free;
}

bool AudioVoice::IsDecoded(int frames, double pitch, bool mayWait) {
    constexpr int Neighbors = 4; // additional frames that Stretch reads
    if (!sound.Stream) return true;
    sound.Stream->MoveTo(static_cast<std::int64_t>(position));
    const int count = static_cast<int>(std::ceil(pitch * frames)) + Neighbors;
    if (mayWait && !sound.Stream->Has(count)) sound.Stream->Fill();
    return sound.Stream->Has(count);
}

// Copies frames of the clip to the buffer. Beyond the clip's start and end there is silence, or the clip repeats when
// looping.
void AudioVoice::Fetch(std::int64_t first, int count, bool loop) {
    const std::int64_t length = sound.Frames();
    for (int done = 0, run; done < count; done += run, first += run) {
        if (loop) first = (first % length + length) % length;
        const bool exists = first >= 0 && first < length;
        run = count - done;
        if (first < length) run = static_cast<int>(std::min<std::int64_t>(run, exists ? length - first : -first));
        for (int channel = 0; channel < sound.Channels(); ++channel) {
            float* into = room.Clip[static_cast<std::size_t>(channel)].data() + done;
            if (exists)
                sound.Read(channel, first, run, into);
            else
                std::fill_n(into, run, 0.0f);
        }
    }
}

// Returns the next frames at the given pitch.
std::array<float*, 2> AudioVoice::Stretch(int frames, double pitch, bool loop) {
    const auto first = static_cast<std::int64_t>(position);
    const double begin = position - static_cast<double>(first);
    if (pitch == 1 && begin == 0) {
        Fetch(first, frames, loop);
        return {room.Clip[0].data(), room.Clip[1].data()};
    }
    Fetch(first - 1, static_cast<int>(begin + pitch * (frames - 1)) + 4, loop);
    for (std::size_t channel = 0; channel < static_cast<std::size_t>(sound.Channels()); ++channel) {
        for (int frame = 0; frame < frames; ++frame) {
            const double place = begin + pitch * frame;
            const int whole = static_cast<int>(place);
            const float* near = room.Clip[channel].data() + whole;
            room.Stretched[channel][static_cast<std::size_t>(frame)] =
                Between(near[0], near[1], near[2], near[3], static_cast<float>(place - whole));
        }
    }
    return {room.Stretched[0].data(), room.Stretched[1].data()};
}

void AudioVoice::Mix(float* left, float* right, int frames, bool mayWait) {
    const bool leaving = Wish.Leave, loop = Wish.Loop;
    const double pitch = Wish.Pitch;
    if (!IsDecoded(frames, pitch, mayWait)) {
        if (leaving) Now = Stage::Done;
        return;
    }
    const auto length = static_cast<double>(sound.Frames());
    leftGain.To(leaving ? 0 : Wish.Left.load());
    rightGain.To(leaving ? 0 : Wish.Right.load());

    if (!loop) frames = static_cast<int>(std::clamp(std::ceil((length - position) / pitch), 0.0, double(frames)));
    if (frames > 0 && !(leftGain.IsSilent() && rightGain.IsSilent())) {
        const std::array<float*, 2> waves = Stretch(frames, pitch, loop);
        lowPass.Apply(waves, sound.Channels(), frames, Wish.Cutoff);
        leftGain.Mix(waves[0], left, frames);
        rightGain.Mix(waves[sound.Channels() == 2 ? 1 : 0], right, frames);
    }
    position += pitch * frames;
    if (loop) position = std::fmod(position, length);
    Heard = position;
    const bool silent = leftGain.IsSilent() && rightGain.IsSilent();
    if ((leaving && silent) || (!loop && position >= length)) Now = Stage::Done;
}
