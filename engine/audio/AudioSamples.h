#pragma once

#include <cstdint>
#include <variant>
#include <vector>

class AudioFile;

// Sound as numbers, one after the other for the channels of each frame. What comes from a file is
// kept in 16 bits, which halves the memory that music takes; what the program made stays as it is.
struct AudioSamples {
    int Channels = 1;
    int Rate = 48000; // frames a second
    std::variant<std::vector<float>, std::vector<std::int16_t>> Values;

    std::int64_t Frames() const;
    // One channel of some frames, all of which must exist.
    void Read(int channel, std::int64_t first, int count, float* into) const;
    std::vector<float> Interleaved() const;
    // The same sound for another rate.
    AudioSamples AtRate(int rate) const;

    // The next frames of a file. Throws what is wrong with it.
    static AudioSamples FromFile(AudioFile& file, std::int64_t frames);
};
