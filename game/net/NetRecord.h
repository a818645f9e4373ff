#pragma once

#include "game/net/NetCodec.h"

#include <concepts>
#include <initializer_list>
#include <string>
#include <type_traits>
#include <vector>

// Messages as plain records. A record names its fields once, for both ways, in the order in which they travel:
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
// A field is called as the codec's operation that it uses. Numbers and texts beyond their range are cut to it, both
// when they are written and when they are read. A message is refused whole, with a NetReadError, when it is too short,
// when a number in it is none, or when it names something that this side does not know. So read first, then apply.
class NetFields {
public:
    static constexpr float Day = 86400; // seconds; nothing in a match takes longer

    explicit NetFields(NetWriter& to) : writer(&to) {}
    explicit NetFields(NetReader& from) : reader(&from) {}

    void Byte(int& value, int lowest = 0, int highest = 255);
    void Bool(bool& value);
    void UShort(int& value, int lowest = 0, int highest = 65535);
    void Int(int& value);
    void ULong(std::uint64_t& value);
    void Float(float& value, float lowest, float highest);
    void Q(float& value, float lowest = -327.68f, float highest = 327.67f);
    void QVector2(Vec2& value);
    void Angle(Vec2& direction);
    void Unit(float& value, float whole = 1); // from 0 to the whole
    void Axis(float& value);                  // -1 to 1 in a signed byte
    void Tenths(float& seconds, float highest = 25.5f);
    void Time(float& seconds);
    void String(std::string& text, int most = 65535); // bytes; it ends with a whole letter, and arrives as one line
    void Bytes(std::vector<std::uint8_t>& block);

    // One of so many things, in a byte: a body by its place among the participants, a spot, a team.
    // -1 is none of them, and so is whatever the other side makes up.
    void Index(int& value, int count = 255);

    template <class Choice>
        requires std::is_enum_v<Choice>
    void Enum(Choice& value, Choice last) {
        Flags(value, last, 8);
    }
    // Flags that share a byte, from its lowest bit on. An enumeration may go first, in so many bits.
    void Flags(std::same_as<bool> auto&... flags) { Pack(0, 0, 0, {&flags...}); }
    template <class Choice>
        requires std::is_enum_v<Choice>
    void Flags(Choice& value, Choice last, int bits, std::same_as<bool> auto&... flags) {
        const int number = Pack(static_cast<int>(value), static_cast<int>(last), bits, {&flags...});
        if (reader) value = static_cast<Choice>(number);
    }

    // A byte says how many there are. A longer list is cut when it is written, and refused when it is read.
    template <class T, std::invocable<T&> DescribeItem>
    void List(std::vector<T>& list, DescribeItem describe, int most = 255) {
        const auto length = static_cast<std::size_t>(Length(list.size(), most));
        if (reader) list = std::vector<T>(length);
        for (std::size_t index = 0; index < length; ++index) describe(list[index]);
    }
    template <class Record> void List(std::vector<Record>& list, int most = 255) {
        List(list, [this](Record& record) { record.Describe(*this); }, most);
    }

    // For fields that older messages end before: if (field.HasMore()) field.String(Match);
    bool HasMore() const { return writer || !reader->AtEnd(); }

private:
    template <class T, class Write, class Read> void Pass(T& value, Write write, Read read);
    template <class T, class Write, class Read>
    void Pass(T& value, Write write, Read read, std::type_identity_t<T> lowest, std::type_identity_t<T> highest);
    int Pack(int number, int last, int bits, std::initializer_list<bool*> flags);
    int Length(std::size_t length, int most);

    NetWriter* writer = nullptr; // either this one
    NetReader* reader = nullptr; // or that one
};

namespace NetRecord {
template <class Record> void Write(NetWriter& message, const Record& record) {
    NetFields fields(message);
    const_cast<Record&>(record).Describe(fields); // one Describe serves both ways; this way changes nothing
}

template <class Record> Record Read(NetReader& message) {
    Record record;
    NetFields fields(message);
    record.Describe(fields);
    return record;
}

// What a game tells its clients between two states. Which record it is stands in front, in a byte.
template <class Record> NetWriter Event(const Record& record) {
    NetWriter event;
    event.WriteByte(static_cast<int>(Record::Kind));
    Write(event, record);
    return event;
}
} // namespace NetRecord
