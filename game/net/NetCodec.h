#pragma once

#include "engine/base/Math.h"

#include <cstdint>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

// A message ended before everything was read.
struct NetReadError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

// Plain fields without tags, little-endian: the reader calls the same operations in the same order.
// Positions, directions and times have lossy short forms, rounded with halves to even. Writing never fails.
class NetWriter {
public:
    explicit NetWriter(int capacity = 64);

    std::span<const std::uint8_t> Bytes() const { return {buffer.data(), static_cast<std::size_t>(position)}; }
    std::vector<std::uint8_t> ToArray() const { return {Bytes().begin(), Bytes().end()}; }
    int Length() const { return position; }
    int Capacity() const { return static_cast<int>(buffer.size()); }
    void Reset() { position = 0; } // for the next message, in the same memory
    void Ensure(int bytes);        // room for that many more

    void WriteByte(int value) { Put(static_cast<std::uint8_t>(value)); }
    void WriteSByte(int value) { Put(static_cast<std::uint8_t>(value)); }
    void WriteBool(bool value) { Put(static_cast<std::uint8_t>(value)); }
    void WriteUShort(int value) { Put(static_cast<std::uint16_t>(value)); }
    void WriteShort(int value) { Put(static_cast<std::uint16_t>(value)); }
    void WriteInt(int value) { Put(static_cast<std::uint32_t>(value)); }
    void WriteUInt(std::uint32_t value) { Put(value); }
    void WriteULong(std::uint64_t value) { Put(value); }
    void WriteFloat(float value); // exactly as it is
    void WriteVector2(Vec2 value);
    // At most 65535 bytes; the rest is cut.
    void WriteString(std::string_view text);
    void WriteBytes(std::span<const std::uint8_t> block);

    void WriteQ(float value); // hundredths in 16 bits: -327.68 to 327.67
    void WriteQVector2(Vec2 value);
    void WriteAngle(Vec2 direction); // one byte
    void WriteUnit(float value);     // 0 to 1 in one byte
    void WriteTenths(float seconds); // up to 25.5 in one byte
    void WriteTime(float seconds);   // tenths, up to 6553.5 in two bytes

private:
    template <class Unsigned> void Put(Unsigned value);

    std::vector<std::uint8_t> buffer;
    int position = 0;
};

// Mirrors the writer, over bytes that stay where they are. Reading past the end throws NetReadError.
class NetReader {
public:
    explicit NetReader(std::span<const std::uint8_t> message);
    NetReader(std::span<const std::uint8_t> array, int offset, int length);

    int Position() const { return position; }
    int Remaining() const { return end - position; }
    bool AtEnd() const { return position >= end; }
    void Need(int bytes) const;

    int ReadByte() { return Take<std::uint8_t>(); }
    int ReadSByte() { return static_cast<std::int8_t>(Take<std::uint8_t>()); }
    bool ReadBool() { return Take<std::uint8_t>() != 0; }
    int ReadUShort() { return Take<std::uint16_t>(); }
    int ReadShort() { return static_cast<std::int16_t>(Take<std::uint16_t>()); }
    int ReadInt() { return static_cast<std::int32_t>(Take<std::uint32_t>()); }
    std::uint32_t ReadUInt() { return Take<std::uint32_t>(); }
    std::uint64_t ReadULong() { return Take<std::uint64_t>(); }
    float ReadFloat(); // whatever the other side sent, not-a-numbers included
    Vec2 ReadVector2();
    std::string ReadString();
    std::vector<std::uint8_t> ReadBytes();

    float ReadQ();
    Vec2 ReadQVector2();
    Vec2 ReadAngle(); // unit vector
    float ReadUnit();
    float ReadTenths();
    float ReadTime();

private:
    template <class Unsigned> Unsigned Take();
    std::span<const std::uint8_t> TakeBlock();

    std::span<const std::uint8_t> buffer;
    int position, end;
};
