/*
 * Builds the whole file in memory, a 44-byte header and then the samples as 16-bit numbers, and
 * writes it to disk in one go.
 */
#include "engine/audio/WavFile.h"

#include "engine/base/Math.h"

#include <algorithm>
#include <cerrno>
#include <cstdint>
#include <fstream>
#include <string>
#include <system_error>

void WavFile::Write(const std::filesystem::path& file, std::span<const float> samples, int channels, int rate) {
    std::string bytes;
    const auto number = [&](std::int64_t value, int size) { // appends a number, lowest byte first
        for (int byte = 0; byte < size; ++byte) bytes += static_cast<char>(value >> (8 * byte));
    };
    const auto dataSize = static_cast<std::int64_t>(samples.size() * 2);
    bytes.reserve(44 + samples.size() * 2);
    bytes += "RIFF";
    // Counts the bytes after this field: the 44 bytes of the header without its first 8, plus the
    // samples.
    number(36 + dataSize, 4);
    bytes += "WAVEfmt ";
    number(16, 4); // size of the format block, up to "data"
    number(1, 2);  // format: PCM
    number(channels, 2);
    number(rate, 4);
    number(rate * channels * 2, 4); // bytes per second
    number(channels * 2, 2);        // bytes per frame
    number(16, 2);                  // bits per sample
    bytes += "data";
    number(dataSize, 4);
    // Full volume gives 32767 or -32767; only samples below -1 can reach -32768.
    for (const float sample : samples) number(std::clamp(RoundToInt(sample * 32767.0f), -32768, 32767), 2);

    // The stream gives no cause for a failure, so errno is cleared first, and an old code can't be
    // reported as the cause.
    errno = 0;
    std::ofstream stream(file, std::ios::binary | std::ios::trunc);
    stream.write(bytes.data(), static_cast<std::streamsize>(bytes.size()));
    // Closing writes out what is still buffered, so a full disk may show only here. The check has
    // to come after it.
    stream.close();
    if (!stream) throw std::system_error(errno ? errno : EIO, std::generic_category(), file.string());
}
