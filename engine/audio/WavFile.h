#pragma once

#include <filesystem>
#include <span>

namespace WavFile {
// Writes a 16-bit PCM file and replaces any existing one. Samples are interleaved, in the range -1..1, and clipped
// beyond it. Throws if the file can't be written.
void Write(const std::filesystem::path& file, std::span<const float> samples, int channels, int rate);
} // namespace WavFile
