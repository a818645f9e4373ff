#pragma once

#include <cstdint>
#include <filesystem>
#include <memory>
#include <span>

struct sf_private_tag;

// A sound file, read piece by piece: Ogg Vorbis, WAV and what else the library reads, mono or stereo. The constructor
// throws what is wrong with it.
class AudioFile {
public:
    explicit AudioFile(const std::filesystem::path& file);

    int Channels() const { return channels; }
    int Rate() const { return rate; } // frames a second
    std::int64_t Frames() const { return frames; }

    // The next samples, the channels of a frame one after the other. Returns how many came: fewer only at the end.
    // Throws when the file is damaged.
    std::size_t Read(std::span<std::int16_t> into);
    void GoTo(std::int64_t frame);

private:
    std::unique_ptr<sf_private_tag, int (*)(sf_private_tag*)> opened;
    int channels = 1, rate = 0;
    std::int64_t frames = 0;
};
