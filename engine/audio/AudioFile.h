#pragma once

#include <cstdint>
#include <filesystem>
#include <memory>
#include <span>

struct sf_private_tag;

// Reads a sound file piece by piece: Ogg Vorbis, WAV and other formats of the library, mono or stereo. The constructor
// throws if the file can't be played.
class AudioFile {
public:
    explicit AudioFile(const std::filesystem::path& file);

    int Channels() const { return channels; }
    int Rate() const { return rate; } // sample rate in frames per second
    std::int64_t Frames() const { return frames; }

    // Reads the next samples, interleaved, and returns their number, which is smaller than requested only at the end of
    // the file. Throws if the file is damaged.
    std::size_t Read(std::span<std::int16_t> into);
    void GoTo(std::int64_t frame);

private:
    std::unique_ptr<sf_private_tag, int (*)(sf_private_tag*)> opened;
    int channels = 1, rate = 0;
    std::int64_t frames = 0;
};
