#pragma once

#include "engine/base/Math.h"

#include <cstdint>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

// Thrown when a message is shorter than what is read from it.
struct NetReadError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

// Writes a network message as plain little-endian fields without tags, so the reader must read the same types in the
// same order. Positions, directions and times have compact forms that lose precision; halves are rounded to even.
// Writing never fails.
class NetWriter {
public:
    explicit NetWriter(int capacity = 64);

    std::span<const std::uint8_t> Bytes() const { return {buffer.data(), static_cast<std::size_t>(position)}; }
    std::vector<std::uint8_t> ToArray() const { return {Bytes().begin(), Bytes().end()}; }
    int Length() const { return position; }
    int Capacity() const { return static_cast<int>(buffer.size()); }
    void Reset() { position = 0; } // starts the next message in the same memory
    void Ensure(int bytes);        // makes room for this many more bytes

    void WriteByte(int value) { Put(static_cast<std::uint8_t>(value)); }
    void WriteSByte(int value) { Put(static_cast<std::uint8_t>(value)); }
    void WriteBool(bool value) { Put(static_cast<std::uint8_t>(value)); }
    void WriteUShort(int value) { Put(static_cast<std::uint16_t>(value)); }
    void WriteShort(int value) { Put(static_cast<std::uint16_t>(value)); }
    void WriteInt(int value) { Put(static_cast<std::uint32_t>(value)); }
    void WriteUInt(std::uint32_t value) { Put(value); }
    void WriteULong(std::uint64_t value) { Put(value); }
    void WriteFloat(float value); // four bytes, without loss of precision
    void WriteVector2(Vec2 value);
    // Cuts the text after 65,535 bytes.
    void WriteString(std::string_view text);
    void WriteBytes(std::span<const std::uint8_t> block);

    void WriteQ(float value); // two bytes, in hundredths: -327.68 to 327.67
    void WriteQVector2(Vec2 value);
    void WriteAngle(Vec2 direction); // a direction in one byte
    void WriteUnit(float value);     // a value from 0 to 1 in one byte
    void WriteTenths(float seconds); // 0 to 25.5 seconds in one byte
    void WriteTime(float seconds);   // 0 to 6553.5 seconds in two bytes

private:
    template <class Unsigned> void Put(Unsigned value);

    std::vector<std::uint8_t> buffer;
    int position = 0;
};

// Reads what NetWriter wrote. It doesn't copy the message, which must stay in memory. Reading past the end throws
// NetReadError.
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
    float ReadFloat(); // unchecked: the sender may have sent NaN
    Vec2 ReadVector2();
    std::string ReadString();
    std::vector<std::uint8_t> ReadBytes();

    float ReadQ();
    Vec2 ReadQVector2();
    Vec2 ReadAngle(); // returns a unit vector
    float ReadUnit();
    float ReadTenths();
    float ReadTime();

private:
    template <class Unsigned> Unsigned Take();
    std::span<const std::uint8_t> TakeBlock();

    std::span<const std::uint8_t> buffer;
    int position, end;
};
