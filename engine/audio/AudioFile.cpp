/*
 * Decodes a sound file to 16-bit samples through libsndfile. The constructor opens it and refuses
 * what lies outside its limits; after that, Read continues from the current position, and GoTo
 * moves it.
 */
#include "engine/audio/AudioFile.h"

#include "engine/base/Math.h"

#include <algorithm>
#include <array>
#include <fmt/format.h>
#include <sndfile.h>
#include <stdexcept>

namespace {
constexpr int LongestClip = 15 * 60; // in seconds; a damaged file may claim to last for days
} // namespace

AudioFile::AudioFile(const std::filesystem::path& file) : opened(nullptr, sf_close) {
    if (!std::filesystem::exists(file)) throw std::runtime_error("there is no " + file.string());
    SF_INFO info{};
    opened.reset(sf_open(file.c_str(), SFM_READ, &info));
    if (!opened) throw std::runtime_error(sf_strerror(nullptr));
    if (info.channels < 1 || info.channels > 2) throw std::runtime_error(fmt::format("{} channels", info.channels));
    if (info.samplerate < 4000 || info.samplerate > 192000)
        throw std::runtime_error(fmt::format("{} frames a second", info.samplerate));
    // Comes after the check of the rate, which rules out a division by zero. Whole seconds are
    // compared, so 899.9 seconds pass as 899, and 900 are refused.
    if (info.frames < 1 || info.frames / info.samplerate >= LongestClip)
        throw std::runtime_error("it is empty, cut short or too long");
    channels = info.channels;
    rate = info.samplerate;
    frames = info.frames;
}

std::size_t AudioFile::Read(std::span<std::int16_t> into) {
    constexpr float Scale = 32768;
    std::array<float, 4096> block;
    std::size_t done = 0;
    while (done < into.size()) {
        // sf_read_float wants whole frames, so into needs an even size for stereo; the block's
        // 4096 is even as well.
        const std::size_t wanted = std::min(block.size(), into.size() - done);
        const sf_count_t count = sf_read_float(opened.get(), block.data(), static_cast<sf_count_t>(wanted));
        if (count <= 0) break;
        std::transform(block.begin(), block.begin() + count, into.begin() + static_cast<std::ptrdiff_t>(done),
                       [](float sample) {
                           // A full 1.0 becomes 32768, one more than fits, and is clamped to
                           // 32767.
                           return static_cast<std::int16_t>(std::clamp(RoundToInt(sample * Scale), -32768, 32767));
                       });
        done += static_cast<std::size_t>(count);
    }
    // A short count alone may mean the end or damage; the error code tells them apart.
    if (sf_error(opened.get()) != SF_ERR_NO_ERROR) throw std::runtime_error(sf_strerror(opened.get()));
    return done;
}

void AudioFile::GoTo(std::int64_t frame) {
    if (sf_seek(opened.get(), frame, SEEK_SET) != frame) throw std::runtime_error(sf_strerror(opened.get()));
}
