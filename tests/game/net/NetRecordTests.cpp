/*
 * Checks records that list their fields once, in a Describe method that serves both writing and
 * reading. Boat and Harbor are sample records which together use many kinds of fields, and Write
 * and Read below turn a Harbor into bytes and back. The order of the calls in Describe is the
 * format of the message, so moving one changes the bytes. The tests fix these bytes, then try
 * values outside their ranges, damaged messages, and messages that end before the newest field.
 */
#include "game/net/NetRecord.h"

#include <cmath>
#include <functional>
#include <gtest/gtest.h>
#include <limits>

namespace {
using Bytes = std::vector<std::uint8_t>;

enum class Weather { Calm, Windy, Stormy };

struct Boat {
    std::string Name;
    int Captain = -1;
    Vec2 Place{0.0f}, Heading{0.0f};

    void Describe(NetFields& field) {
        // The limit counts UTF-8 bytes, not letters, and a letter that does not fit completely is
        // left out.
        field.String(Name, 6);
        // Takes one byte, in which -1 for none travels as 0xFF.
        field.Index(Captain);
        field.QVector2(Place);
        field.Angle(Heading);
    }
};

struct Harbor {
    Weather Sky = Weather::Calm, Forecast = Weather::Calm;
    bool Open = false, Crowded = false;
    std::uint64_t Owner = 0;
    int Depth = 1, Seed = 0;
    float Wind = 0, Tide = 0, Current = 0, Horn = 0, Night = 0;
    std::vector<Boat> Boats;
    std::vector<int> Buoys;
    Bytes Chart;
    std::string Motto; // a field that was added in a later version

    void Describe(NetFields& field) {
        // Shares one byte between the enum, which gets the two low bits, and the flags above it.
        // Stormy is 2 and Crowded is bit 3, so Busy gives 2 + 8 = 0x0A.
        field.Flags(Sky, Weather::Stormy, 2, Open, Crowded);
        field.Enum(Forecast, Weather::Stormy);
        field.ULong(Owner);
        field.Byte(Depth, 1, 9);
        field.Int(Seed);
        field.Float(Wind, 0, 12);
        // Tide is sent as a share of its maximum 2: 1.2 is 0.6 of it and becomes 153 of 255.
        field.Unit(Tide, 2);
        field.Axis(Current);
        field.Tenths(Horn, 5);
        field.Time(Night);
        // A list starts with a byte for its length. The writer sends at most two boats, and the
        // reader refuses a message that claims more.
        field.List(Boats, 2);
        field.List(Buoys, [&](int& buoy) { field.UShort(buoy, 10); });
        field.Bytes(Chart);
        // A new field has to be added at the end behind such a check, so that messages without it
        // can still be read. While reading, this is false once the bytes are used up.
        if (field.HasMore()) field.String(Motto);
    }
};

const Harbor Busy{.Sky = Weather::Stormy,
                  .Forecast = Weather::Windy,
                  .Crowded = true,
                  .Owner = 0x0102030405060708,
                  .Depth = 7,
                  .Seed = -2,
                  .Wind = 1.5f,
                  .Tide = 1.2f,
                  .Current = -1,
                  .Horn = 0.3f,
                  .Night = 600,
                  .Boats = {{"Şişko", 3, {1.5f, -2.25f}, {0, 1}}, {"Fa", -1, {0, 0}, {1, 0}}},
                  .Buoys = {10, 300},
                  .Chart = {9, 8},
                  .Motto = "Ho"};

Bytes Write(const Harbor& harbor) {
    NetWriter message;
    NetRecord::Write(message, harbor);
    return message.ToArray();
}
Harbor Read(const Bytes& message) {
    NetReader reader(message);
    return NetRecord::Read<Harbor>(reader);
}

TEST(NetRecord, TravelsAsItsFieldsInTheirOrder) {
    const Bytes message = Write(Busy);
    // Some values by hand: the float 1.5 is 0, 0, 0xC0, 0x3F, Current -1 is -127 or 0x81, and
    // Night 600 is 6000 tenths or 0x1770. Boat places are in hundredths, so 1.5 is 150 and -2.25
    // is -225 or 0xFF1F.
    EXPECT_EQ(message, (Bytes{0x0A, 1, // Sky and its flags
                              8,    7,   6,    5,    4,    3,    2,    1,    7,    0xFE, 0xFF, 0xFF, 0xFF, //
                              0,    0,   0xC0, 0x3F, 153,  0x81, 3,    0x70, 0x17,                         //
                              2,    6,   0,    0xC5, 0x9E, 'i',  0xC5, 0x9F, 'k', // one letter is cut
                              3,    150, 0,    0x1F, 0xFF, 191,  2,    0,    'F',  'a',  0xFF, 0,    0,    0, 0, 128, //
                              2,    10,  0,    0x2C, 1,    2,    0,    9,    8,    2,    0,    'H',  'o'}));
    const Harbor read = Read(message);
    // Rounding and cutting happen on the first trip only. Writing the result again must give the
    // same bytes.
    EXPECT_EQ(Write(read), message);
    EXPECT_TRUE(read.Crowded && !read.Open);
    EXPECT_EQ(read.Sky, Weather::Stormy);
    EXPECT_EQ(read.Owner, Busy.Owner);
    EXPECT_EQ(read.Tide, 1.2f);
    EXPECT_EQ(read.Current, -1);
    ASSERT_EQ(read.Boats.size(), 2u);
    EXPECT_EQ(read.Boats[0].Name, "Şişk");
    EXPECT_EQ(read.Boats[1].Captain, -1);
    EXPECT_EQ(read.Boats[0].Place, Vec2(1.5f, -2.25f));
}

TEST(NetRecord, KeepsToItsRangesOnBothSides) {
    Harbor odd{.Depth = 300, .Wind = -3, .Tide = 9, .Current = 7, .Horn = 8, .Buoys = {3}};
    odd.Boats.resize(5);
    const Harbor read = Read(Write(odd));
    EXPECT_EQ(read.Depth, 9);
    EXPECT_EQ(read.Wind, 0);
    EXPECT_EQ(read.Tide, 2);
    EXPECT_EQ(read.Current, 1);
    EXPECT_EQ(read.Horn, 5);
    EXPECT_EQ(read.Buoys, std::vector{10});
    EXPECT_EQ(read.Boats.size(), 2u);

    EXPECT_EQ(Read(Write({.Motto = "Ho\n[Log]\x1b[2J\u009bm ı"})).Motto, "Ho[Log][2Jm ı") << "one line, and no orders";

    Bytes message = Write({});
    // The writer has already limited Depth, so the byte is changed by hand to show that the reader
    // applies the range itself. Two bytes of enums and flags and eight of Owner come before it.
    message[10] = 200; // the byte that holds Depth
    EXPECT_EQ(Read(message).Depth, 9);
}

TEST(NetRecord, RefusesAMessageThatMakesNoSense) {
    const Bytes empty = Write({});
    struct {
        std::size_t At;
        // Numbers out of range are limited, but these make a message unreadable: a value 3 for
        // either enum, whose last one is 2, a NaN as Wind at byte 15, and a list of three boats at
        // byte 24, where two are allowed.
        Bytes Changed;
    } const cases[] = {{0, {3}}, {1, {3}}, {15, {0, 0, 0xC0, 0x7F}}, {24, {3}}};
    for (const auto& each : cases) {
        Bytes message = empty;
        std::copy(each.Changed.begin(), each.Changed.end(), message.begin() + static_cast<std::ptrdiff_t>(each.At));
        message.resize(message.size() + 60); // long enough for the claimed lengths
        EXPECT_THROW(Read(message), NetReadError) << each.At;
    }
}

TEST(NetRecord, MayEndBeforeItsNewestField) {
    Bytes message = Write(Busy);
    // Motto takes four bytes, two for its length and two for its letters. Without them the message
    // ends neatly after Chart, but one byte less tears Chart itself.
    message.resize(message.size() - 4);
    EXPECT_EQ(Read(message).Motto, "");
    EXPECT_EQ(Read(message).Chart, Busy.Chart);
    message.pop_back();
    EXPECT_THROW(Read(message), NetReadError);
}
} // namespace
