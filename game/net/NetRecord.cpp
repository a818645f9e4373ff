/*
 * Moves the fields of a record to or from a message, in the direction set by which pointer the
 * constructor filled, writer or reader. Most fields go through Pass, which takes a matching write
 * and read function, so one line serves both directions. Fields with a range are clamped before
 * sending and again after receiving, because a sender may not have kept to it. Texts, indices,
 * flags and list lengths branch by themselves, as their two directions differ.
 */
#include "game/net/NetRecord.h"

#include "engine/base/Unicode.h"

#include <algorithm>
#include <cmath>
#include <fmt/format.h>

namespace {
constexpr float AxisSteps = 127;

// Never splits a UTF-8 letter: while the first byte left out is a continuation byte (10xxxxxx),
// the cut moves back. "aé" has 3 bytes; cut to 2, it would end inside "é", so only "a" stays.
std::string_view Cut(std::string_view text, int most) {
    auto length = std::min(text.size(), static_cast<std::size_t>(most));
    const auto isWithinALetter = [&] { return length < text.size() && (text[length] & 0xC0) == 0x80; };
    while (length > 0 && isWithinALetter()) --length;
    return text.substr(0, length);
}

// Removes line breaks and other control characters, which in a name could forge lines of the log.
std::string WithoutControls(std::string_view text) {
    std::string line;
    for (const char32_t point : Unicode::Points(text))
        if (!Unicode::IsControl(point)) Unicode::Append(line, point);
    return line;
}
} // namespace

template <class T, class Write, class Read> void NetFields::Pass(T& value, Write write, Read read) {
    if (writer)
        (writer->*write)(value);
    else
        value = (reader->*read)();
}

// std::type_identity_t keeps the bounds out of type deduction, so that Tenths can pass a plain 0
// for a float.
template <class T, class Write, class Read>
void NetFields::Pass(T& value, Write write, Read read, std::type_identity_t<T> lowest,
                     std::type_identity_t<T> highest) {
    // Clamps a copy, so writing leaves the record unchanged. NetRecord::Write relies on that when
    // it casts const away.
    T within = std::clamp(value, lowest, highest);
    Pass(within, write, read);
    if (reader) value = std::clamp(within, lowest, highest);
}

void NetFields::Byte(int& value, int lowest, int highest) {
    Pass(value, &NetWriter::WriteByte, &NetReader::ReadByte, lowest, highest);
}
void NetFields::Bool(bool& value) { Pass(value, &NetWriter::WriteBool, &NetReader::ReadBool); }
void NetFields::UShort(int& value, int lowest, int highest) {
    Pass(value, &NetWriter::WriteUShort, &NetReader::ReadUShort, lowest, highest);
}
void NetFields::Int(int& value) { Pass(value, &NetWriter::WriteInt, &NetReader::ReadInt); }
void NetFields::ULong(std::uint64_t& value) { Pass(value, &NetWriter::WriteULong, &NetReader::ReadULong); }

void NetFields::Float(float& value, float lowest, float highest) {
    Pass(value, &NetWriter::WriteFloat, &NetReader::ReadFloat, lowest, highest);
    // std::clamp returns NaN as it is, since comparisons with NaN are false, so it has to be
    // caught here.
    if (reader && std::isnan(value)) throw NetReadError("NetRecord: a number is none");
}
void NetFields::Q(float& value, float lowest, float highest) {
    Pass(value, &NetWriter::WriteQ, &NetReader::ReadQ, lowest, highest);
}
void NetFields::QVector2(Vec2& value) { Pass(value, &NetWriter::WriteQVector2, &NetReader::ReadQVector2); }
void NetFields::Angle(Vec2& direction) { Pass(direction, &NetWriter::WriteAngle, &NetReader::ReadAngle); }
void NetFields::Tenths(float& seconds, float highest) {
    Pass(seconds, &NetWriter::WriteTenths, &NetReader::ReadTenths, 0, highest);
}
void NetFields::Time(float& seconds) { Pass(seconds, &NetWriter::WriteTime, &NetReader::ReadTime); }

// Sends the share of `whole`, which must not be 0: 20 of 50 is sent as 0.4 and multiplied by 50
// again on reading.
void NetFields::Unit(float& value, float whole) {
    float share = value / whole;
    Pass(share, &NetWriter::WriteUnit, &NetReader::ReadUnit);
    if (reader) value = share * whole;
}

void NetFields::Axis(float& value) {
    int steps = RoundToInt(std::clamp(value, -1.0f, 1.0f) * AxisSteps);
    Pass(steps, &NetWriter::WriteSByte, &NetReader::ReadSByte);
    // A signed byte can also hold -128, which would give about -1.008.
    if (reader) value = std::max(static_cast<float>(steps) / AxisSteps, -1.0f);
}

void NetFields::String(std::string& text, int most) {
    if (writer)
        writer->WriteString(Cut(text, most));
    else
        text = WithoutControls(Cut(reader->ReadString(), most));
}
void NetFields::Bytes(std::vector<std::uint8_t>& block) { Pass(block, &NetWriter::WriteBytes, &NetReader::ReadBytes); }

void NetFields::Index(int& value, int count) {
    if (writer)
        writer->WriteByte(value);
    else if (value = reader->ReadByte(); value >= count)
        value = -1;
}

// Puts the number in the lowest `bits` bits and the flags above it, eight bits at most. With 3
// bits, number 2 and the flags true and false give 2 + 8 = 10; reading takes 10 & 7 = 2, then bits
// 3 and 4. When writing, the result is the whole packed byte, so callers use it only when reading.
int NetFields::Pack(int number, int last, int bits, std::initializer_list<bool*> flags) {
    if (writer) {
        for (const bool* flag : flags) number |= static_cast<int>(*flag) << bits++;
        writer->WriteByte(number);
        return number;
    }
    const int packed = reader->ReadByte();
    number = packed & ((1 << bits) - 1);
    if (number > last) throw NetReadError(fmt::format("NetRecord: {} is unknown, {} is the last", number, last));
    for (bool* flag : flags) *flag = (packed >> bits++ & 1) != 0;
    return number;
}

int NetFields::Length(std::size_t length, int most) {
    if (writer) {
        const int written = static_cast<int>(std::min(length, static_cast<std::size_t>(most)));
        writer->WriteByte(written);
        return written;
    }
    const int told = reader->ReadByte();
    // Without tags in the message, reading only part of the list would take its remaining items
    // for the next fields.
    if (told > most) throw NetReadError(fmt::format("NetRecord: {} in a list of at most {}", told, most));
    return told;
}
