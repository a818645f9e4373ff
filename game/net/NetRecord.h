#pragma once

#include "game/net/NetCodec.h"

#include <concepts>
#include <initializer_list>
#include <string>
#include <type_traits>
#include <vector>

// Describes network messages as plain records. A record lists its fields once, for both reading and writing, in the
// order in which they are sent:
//
//     struct GoalScored {
//         int Team = 0, Scorer = -1;
//         Vec2 Ball{0.0f};
//
//         void Describe(NetFields& field) {
//             field.Index(Team, 2);
//             field.Index(Scorer);
//             field.QVector2(Ball);
//         }
//     };
//
// Fields have the names of the functions in NetWriter and NetReader that they use. Numbers and texts are limited to
// their range, both when writing and when reading. Reading throws NetReadError if the message is too short, or contains
// NaN or an unknown enum value. So read the whole record first and apply it afterwards.
class NetFields {
public:
    static constexpr float Day = 86400; // longest time in a message, in seconds

    explicit NetFields(NetWriter& to) : writer(&to) {}
    explicit NetFields(NetReader& from) : reader(&from) {}

    void Byte(int& value, int lowest = 0, int highest = 255);
    void Bool(bool& value);
    void UShort(int& value, int lowest = 0, int highest = 65535);
    void Int(int& value);
    void ULong(std::uint64_t& value);
    void Float(float& value, float lowest, float highest);
    void Q(float& value, float lowest = -327.68f, float highest = 327.67f); // a number in hundredths
    void QVector2(Vec2& value);
    void Angle(Vec2& direction);
    void Unit(float& value, float whole = 1); // reads or writes a value from 0 to `whole` in one byte
    void Axis(float& value);                  // reads or writes a value from -1 to 1 in a signed byte
    void Tenths(float& seconds, float highest = 25.5f);
    void Time(float& seconds);
    // Reads or writes a text of at most `most` bytes; reading removes line breaks.
    void String(std::string& text, int most = 65535);
    void Bytes(std::vector<std::uint8_t>& block);

    // An index in one byte, such as a body's place among the participants. -1 means none. Invalid indices are read as
    // -1.
    void Index(int& value, int count = 255);

    template <class Choice>
        requires std::is_enum_v<Choice>
    void Enum(Choice& value, Choice last) {
        Flags(value, last, 8);
    }
    // Up to eight flags in one byte, starting with the lowest bit. In the second form, an enum takes the lowest bits.
    void Flags(std::same_as<bool> auto&... flags) { Pack(0, 0, 0, {&flags...}); }
    template <class Choice>
        requires std::is_enum_v<Choice>
    void Flags(Choice& value, Choice last, int bits, std::same_as<bool> auto&... flags) {
        const int number = Pack(static_cast<int>(value), static_cast<int>(last), bits, {&flags...});
        if (reader) value = static_cast<Choice>(number);
    }

    // A list with its length in one byte. Lists that are too long are cut when writing, and rejected when reading.
    template <class T, std::invocable<T&> DescribeItem>
    void List(std::vector<T>& list, DescribeItem describe, int most = 255) {
        const auto length = static_cast<std::size_t>(Length(list.size(), most));
        if (reader) list = std::vector<T>(length);
        for (std::size_t index = 0; index < length; ++index) describe(list[index]);
    }
    template <class Record> void List(std::vector<Record>& list, int most = 255) {
        List(list, [this](Record& record) { record.Describe(*this); }, most);
    }

    // Whether there is more to read; always true when writing. For fields that older versions don't send:
    //     if (field.HasMore()) field.String(Match);
    bool HasMore() const { return writer || !reader->AtEnd(); }

private:
    template <class T, class Write, class Read> void Pass(T& value, Write write, Read read);
    template <class T, class Write, class Read>
    void Pass(T& value, Write write, Read read, std::type_identity_t<T> lowest, std::type_identity_t<T> highest);
    int Pack(int number, int last, int bits, std::initializer_list<bool*> flags);
    int Length(std::size_t length, int most);

    NetWriter* writer = nullptr; // the message to write fields to; null when reading
    NetReader* reader = nullptr; // the message to read fields from; null when writing
};

namespace NetRecord {
template <class Record> void Write(NetWriter& message, const Record& record) {
    NetFields fields(message);
    const_cast<Record&>(record).Describe(fields); // safe: when writing, Describe doesn't change the record
}

template <class Record> Record Read(NetReader& message) {
    Record record;
    NetFields fields(message);
    record.Describe(fields);
    return record;
}

// Builds the message for an event that a minigame or match sends to its clients: a byte for the kind of record, then
// the record.
template <class Record> NetWriter Event(const Record& record) {
    NetWriter event;
    event.WriteByte(static_cast<int>(Record::Kind));
    Write(event, record);
    return event;
}
} // namespace NetRecord
