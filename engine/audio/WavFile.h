#pragma once

#include <filesystem>
#include <span>

namespace WavFile {
// 16-bit PCM; replaces the file. The samples of a frame follow each other, -1..1, and what is louder
// is cut off. Throws when it can't be written.
void Write(const std::filesystem::path& file, std::span<const float> samples, int channels, int rate);
} // namespace WavFile
