/*
 * Turns values into the bytes of a message and back, with the lowest byte first whatever the
 * machine's own order. NetWriter appends at its position and grows its buffer as needed. NetReader
 * moves forward through a message and throws NetReadError when a value would reach past the end.
 * The bytes carry neither types nor names, so reads must follow the writes in the same order and
 * with the matching methods.
 */
#include "game/net/NetCodec.h"

#include "engine/base/Unicode.h"

#include <algorithm>
#include <bit>
#include <cmath>
#include <fmt/format.h>

namespace {
constexpr std::size_t SmallestBuffer = 16, LongestBlock = 65535;
constexpr float HalfTurn = 3.1415927f, FullTurn = 6.2831855f;

int Rounded(float scaled, int low, int high) { return std::clamp(RoundToInt(scaled), low, high); }
} // namespace

// The buffer must not start empty, because Ensure grows it by doubling and zero would stay zero.
NetWriter::NetWriter(int capacity)
    : buffer(std::max(static_cast<std::size_t>(std::max(capacity, 0)), SmallestBuffer)) {}

// Writing 4 bytes at position 30 of a 32-byte buffer doubles it to 64.
void NetWriter::Ensure(int bytes) {
    const std::size_t wanted = static_cast<std::size_t>(position) + static_cast<std::size_t>(std::max(bytes, 0));
    std::size_t size = buffer.size();
    while (size < wanted) size *= 2;
    if (size != buffer.size()) buffer.resize(size);
}

template <class Unsigned> void NetWriter::Put(Unsigned value) {
    Ensure(sizeof(Unsigned));
    // The 16-bit value 0x1234 is stored as 0x34, 0x12.
    for (std::size_t byte = 0; byte < sizeof(Unsigned); ++byte)
        buffer[static_cast<std::size_t>(position++)] = static_cast<std::uint8_t>(value >> (8 * byte));
}
// The template's body is visible in this source file only, so the sizes that others use are
// instantiated here.
template void NetWriter::Put(std::uint8_t);
template void NetWriter::Put(std::uint16_t);
template void NetWriter::Put(std::uint32_t);
template void NetWriter::Put(std::uint64_t);

void NetWriter::WriteFloat(float value) { Put(std::bit_cast<std::uint32_t>(value)); }

void NetWriter::WriteVector2(Vec2 value) {
    WriteFloat(value.x);
    WriteFloat(value.y);
}

void NetWriter::WriteString(std::string_view text) {
    WriteBytes({reinterpret_cast<const std::uint8_t*>(text.data()), text.size()});
}

// The length goes ahead in 16 bits, so anything after 65535 bytes is dropped. Strings take this
// path too and may be cut in the middle of a character.
void NetWriter::WriteBytes(std::span<const std::uint8_t> block) {
    block = block.first(std::min(block.size(), LongestBlock));
    WriteUShort(static_cast<int>(block.size()));
    Ensure(static_cast<int>(block.size()));
    std::copy(block.begin(), block.end(), buffer.begin() + position);
    position += static_cast<int>(block.size());
}

// Stores hundredths in 16 bits: 1.234 becomes 123 and is read as 1.23. Values outside -327.68 to
// 327.67 are clamped.
void NetWriter::WriteQ(float value) { WriteShort(Rounded(value * 100, -32768, 32767)); }

void NetWriter::WriteQVector2(Vec2 value) {
    WriteQ(value.x);
    WriteQ(value.y);
}

// Keeps the direction but not the length. (0, 1) is a quarter turn, so it becomes 0.75 * 255 = 191
// and is read back as about 89.6 degrees. A zero vector comes back as a unit vector close to (1,
// 0).
void NetWriter::WriteAngle(Vec2 direction) {
    const float angle = std::atan2(direction.y, direction.x);
    WriteByte(Rounded((angle + HalfTurn) / FullTurn * 255, 0, 255));
}

void NetWriter::WriteUnit(float value) { WriteByte(Rounded(Clamp01(value) * 255, 0, 255)); }
// One byte holds at most 25.5 seconds, and negative times become 0.
void NetWriter::WriteTenths(float seconds) { WriteByte(Rounded(seconds * 10, 0, 255)); }
// Two bytes reach 6553.5 seconds, about 109 minutes.
void NetWriter::WriteTime(float seconds) { WriteUShort(Rounded(seconds * 10, 0, 65535)); }

NetReader::NetReader(std::span<const std::uint8_t> message) : NetReader(message, 0, static_cast<int>(message.size())) {}

// The sum is made in 64 bits, as offset and length could overflow an int, and the end is held
// within the array.
NetReader::NetReader(std::span<const std::uint8_t> array, int offset, int length)
    : buffer(array),
      position(offset),
      end(static_cast<int>(std::min<std::int64_t>(static_cast<std::int64_t>(array.size()),
                                                  static_cast<std::int64_t>(offset) + length))) {}

void NetReader::Need(int bytes) const {
    // Compares with what is left, because adding the bytes to the position could overflow.
    if (bytes > end - position)
        throw NetReadError(fmt::format("NetReader: message too short ({} bytes at {}/{})", bytes, position, end));
}

template <class Unsigned> Unsigned NetReader::Take() {
    // The check comes before the first byte is taken, so a failed read leaves the position
    // unchanged.
    Need(sizeof(Unsigned));
    Unsigned value = 0;
    for (std::size_t byte = 0; byte < sizeof(Unsigned); ++byte)
        value = static_cast<Unsigned>(
            value | static_cast<Unsigned>(Unsigned{buffer[static_cast<std::size_t>(position++)]} << (8 * byte)));
    return value;
}
template std::uint8_t NetReader::Take();
template std::uint16_t NetReader::Take();
template std::uint32_t NetReader::Take();
template std::uint64_t NetReader::Take();

// Returns a view into the message, not a copy, so it is valid only as long as the message's
// memory. The callers copy from it at once.
std::span<const std::uint8_t> NetReader::TakeBlock() {
    const int count = ReadUShort();
    Need(count);
    position += count;
    return buffer.subspan(static_cast<std::size_t>(position - count), static_cast<std::size_t>(count));
}

float NetReader::ReadFloat() { return std::bit_cast<float>(ReadUInt()); }

Vec2 NetReader::ReadVector2() {
    const float x = ReadFloat();
    return {x, ReadFloat()};
}

std::string NetReader::ReadString() {
    const auto block = TakeBlock();
    // Received bytes need not be valid text, for example when a long string was cut.
    return Unicode::Repaired({reinterpret_cast<const char*>(block.data()), block.size()});
}

std::vector<std::uint8_t> NetReader::ReadBytes() {
    const auto block = TakeBlock();
    return {block.begin(), block.end()};
}

float NetReader::ReadQ() { return static_cast<float>(ReadShort()) / 100; }

Vec2 NetReader::ReadQVector2() {
    const float x = ReadQ();
    return {x, ReadQ()};
}

Vec2 NetReader::ReadAngle() {
    const float angle = static_cast<float>(ReadByte()) / 255 * FullTurn - HalfTurn;
    return {std::cos(angle), std::sin(angle)};
}

float NetReader::ReadUnit() { return static_cast<float>(ReadByte()) / 255; }
float NetReader::ReadTenths() { return static_cast<float>(ReadByte()) / 10; }
float NetReader::ReadTime() { return static_cast<float>(ReadUShort()) / 10; }
