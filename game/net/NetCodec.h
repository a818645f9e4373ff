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

// Little-endian bytes with lossy forms for positions, directions and times.
class NetWriter {
public:
    explicit NetWriter(int capacity = 64);

    std::span<const std::uint8_t> Bytes() const { return bytes; }
    int Length() const { return static_cast<int>(bytes.size()); }
    void Clear() { bytes.clear(); }

    void WriteByte(int value);
    void WriteSByte(int value);
    void WriteBool(bool value);
    void WriteUShort(int value);
    void WriteShort(int value);
    void WriteInt(int value);
    void WriteFloat(float value);
    void WriteQ(float value); // hundredths in 16 bits
    void WriteQVector2(Vec2 value);
    void WriteAngle(Vec2 direction); // one byte
    void WriteTime(float seconds);   // tenths in 16 bits
    void WriteString(std::string_view text);
    void WriteBytes(std::span<const std::uint8_t> raw);

private:
    std::vector<std::uint8_t> bytes;
};

// Mirrors the writer. Reading past the end throws NetReadError.
class NetReader {
public:
    explicit NetReader(std::span<const std::uint8_t> message) : message(message) {}

    int Position() const { return position; }
    int Remaining() const { return static_cast<int>(message.size()) - position; }

    int ReadByte();
    int ReadSByte();
    bool ReadBool();
    int ReadUShort();
    int ReadShort();
    int ReadInt();
    float ReadFloat();
    float ReadQ();
    Vec2 ReadQVector2();
    Vec2 ReadAngle();
    float ReadTime();
    std::string ReadString();

private:
    std::span<const std::uint8_t> Take(int count);

    std::span<const std::uint8_t> message;
    int position = 0;
};
