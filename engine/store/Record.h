#pragma once

#include "engine/base/Result.h"

#include <array>
#include <concepts>
#include <cstdint>
#include <functional>
#include <limits>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

enum class JsonLayout;

// Converts plain records to JSON and back. A record lists its fields once, for both directions:
//
//     struct StatEntry {
//         std::string Key;
//         int Value = 0;
//
//         void Describe(RecordFields& field) {
//             field("Key", Key);
//             field("Value", Value);
//         }
//     };
//
// Fields are texts, bools, numbers, enumerations, records, and vectors and fixed arrays of them.
// Reading starts from a new record. Fields that are missing or null in the JSON text keep their default, in lists too.
// Fields that the record does not know are skipped.
class RecordFields {
public:
    virtual ~RecordFields() = default;

    template <class T> void operator()(std::string_view name, T& field) {
        if (!EnterField(name)) return;
        Visit(field);
        Leave();
    }
    // For enumerations: `last` is the highest valid value. Numbers beyond it are refused.
    template <class Enum>
        requires std::is_enum_v<Enum>
    void operator()(std::string_view name, Enum& field, Enum last) {
        if (!EnterField(name)) return;
        auto number = static_cast<std::int64_t>(field);
        Whole(number, 0, static_cast<std::int64_t>(last));
        field = static_cast<Enum>(number);
        Leave();
    }

    void Visit(bool& flag) { Flag(flag); }
    void Visit(float& number) { Single(number); }
    void Visit(double& number) { Double(number); }
    void Visit(std::string& text) { Text(text); }
    template <std::integral T> void Visit(T& field) {
        static_assert(sizeof(T) < 8 || std::is_signed_v<T>, "the format's numbers end at 2^63");
        std::int64_t number = field;
        Whole(number, std::numeric_limits<T>::min(), std::numeric_limits<T>::max());
        field = static_cast<T>(number);
    }
    template <class T> void Visit(std::vector<T>& list) {
        const std::size_t length = OpenList(list.size(), std::numeric_limits<std::size_t>::max());
        if (isReading) list = std::vector<T>(length);
        Items<T>(list);
    }
    template <class T, std::size_t Length> void Visit(std::array<T, Length>& list) {
        Items(std::span<T>(list).first(OpenList(Length, Length)));
    }
    template <class T, std::size_t Length> void Visit(T (&list)[Length]) {
        Items(std::span<T>(list).first(OpenList(Length, Length)));
    }
    template <class Record>
        requires requires(Record& record, RecordFields& fields) { record.Describe(fields); }
    void Visit(Record& record) {
        OpenRecord();
        record.Describe(*this);
        CloseRecord();
    }

protected:
    explicit RecordFields(bool reads) : isReading(reads) {}

private:
    template <class T> void Items(std::span<T> items) {
        for (std::size_t index = 0; index < items.size(); ++index) {
            if (!EnterItem(index)) continue;
            Visit(items[index]);
            Leave();
        }
        CloseList();
    }

    virtual bool EnterField(std::string_view name) = 0; // false: there is no value for the field
    virtual bool EnterItem(std::size_t index) = 0;      // false: there is no value for the item
    virtual void Leave() = 0;
    // Begins a list and returns its number of items.
    virtual std::size_t OpenList(std::size_t length, std::size_t longest) = 0;
    virtual void CloseList() = 0;
    virtual void OpenRecord() = 0;
    virtual void CloseRecord() = 0;
    virtual void Flag(bool& flag) = 0;
    virtual void Whole(std::int64_t& number, std::int64_t lowest, std::int64_t highest) = 0;
    virtual void Single(float& number) = 0;
    virtual void Double(double& number) = 0;
    virtual void Text(std::string& text) = 0;

    bool isReading;
};

namespace Record {
using Visitor = std::function<void(RecordFields&)>;
std::string Write(const Visitor& visit, JsonLayout layout);
Result<> Read(std::string_view text, const Visitor& visit);

// Converts a record, or a vector of records, to JSON.
template <class T> std::string ToJson(const T& record, JsonLayout layout = JsonLayout{}) {
    T& same = const_cast<T&>(record); // Describe serves both directions, so it is not const; writing changes nothing
    return Write([&](RecordFields& fields) { fields.Visit(same); }, layout);
}

// Reads a record from JSON. Returns the complete record, or the reason why the text is not valid.
template <class T> Result<T> FromJson(std::string_view text) {
    T record{};
    if (const Result<> read = Read(text, [&](RecordFields& fields) { fields.Visit(record); }); !read)
        return Failure{read.Error()};
    return record;
}
} // namespace Record
