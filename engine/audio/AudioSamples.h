#pragma once

#include <cstdint>
#include <variant>
#include <vector>

class AudioFile;

// Decoded sound as interleaved samples. Sound from files is kept in 16 bits, which halves the memory for music;
// generated sound stays in floats.
struct AudioSamples {
    int Channels = 1;
    int Rate = 48000; // sample rate in frames per second
    std::variant<std::vector<float>, std::vector<std::int16_t>> Values;

    std::int64_t Frames() const;
    // Reads one channel of a range of frames, all of which must exist.
    void Read(int channel, std::int64_t first, int count, float* into) const;
    std::vector<float> Interleaved() const;
    // Converts the sound to another rate.
    AudioSamples AtRate(int rate) const;

    // Decodes the next frames of a file. Throws if the file is damaged.
    static AudioSamples FromFile(AudioFile& file, std::int64_t frames);
};
