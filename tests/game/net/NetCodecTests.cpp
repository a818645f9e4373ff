/*
 * Pins down the byte format of network messages, which both ends of a connection have to share.
 * The first test compares written bytes with fixed ones, the second sends values through a writer
 * and back through a reader, and the third checks what a reader does when bytes are missing.
 * Values must be read in the order in which they were written, because the messages carry no field
 * names or types. A change that breaks the first test also breaks play between devices with
 * different builds.
 */
#include "game/net/NetCodec.h"

#include <cmath>
#include <functional>
#include <gtest/gtest.h>
#include <limits>

namespace {
using Bytes = std::vector<std::uint8_t>;

TEST(NetCodec, WritesWhatPeersExpect) {
    struct {
        std::function<void(NetWriter&)> Write;
        // Numbers go low byte first, and strings and byte lists follow a length of two bytes. Q is
        // hundredths in a signed 16-bit number: 400 would be 40000 and is held at 32767. Unit maps
        // 0 to 1 onto 0 to 255. Angle maps a whole turn onto 0 to 255 and ignores the vector's
        // length: straight up is 191.25 and becomes 191. Time is tenths in 16 bits, so 60.04 gives
        // 600, or 0x0258.
        Bytes Expected;
    } const cases[] = {
        {[](NetWriter& w) { w.WriteByte(0x1FF); }, {0xFF}},
        {[](NetWriter& w) { w.WriteSByte(-1); }, {0xFF}},
        {[](NetWriter& w) { w.WriteBool(true); }, {1}},
        {[](NetWriter& w) { w.WriteUShort(0x1234); }, {0x34, 0x12}},
        {[](NetWriter& w) { w.WriteShort(-2); }, {0xFE, 0xFF}},
        {[](NetWriter& w) { w.WriteInt(-2); }, {0xFE, 0xFF, 0xFF, 0xFF}},
        {[](NetWriter& w) { w.WriteUInt(0x01020304); }, {4, 3, 2, 1}},
        {[](NetWriter& w) { w.WriteULong(0x0102030405060708); }, {8, 7, 6, 5, 4, 3, 2, 1}},
        {[](NetWriter& w) { w.WriteFloat(1); }, {0, 0, 0x80, 0x3F}},
        {[](NetWriter& w) { w.WriteString("aş"); }, {3, 0, 'a', 0xC5, 0x9F}},
        {[](NetWriter& w) { w.WriteString(""); }, {0, 0}},
        {[](NetWriter& w) { w.WriteBytes(Bytes{7, 8}); }, {2, 0, 7, 8}},
        // Values halfway between two steps are rounded to the even one.
        {[](NetWriter& w) { w.WriteQ(0.125f); }, {12, 0}},
        {[](NetWriter& w) { w.WriteQ(0.375f); }, {38, 0}},
        {[](NetWriter& w) { w.WriteQ(-0.125f); }, {0xF4, 0xFF}},
        {[](NetWriter& w) { w.WriteQ(400); }, {0xFF, 0x7F}},
        {[](NetWriter& w) { w.WriteQ(-400); }, {0x00, 0x80}},
        {[](NetWriter& w) { w.WriteUnit(0.5f); }, {128}},
        {[](NetWriter& w) { w.WriteUnit(0.6f); }, {153}},
        {[](NetWriter& w) { w.WriteAngle({1, 0}); }, {128}},
        {[](NetWriter& w) { w.WriteAngle({0, 3}); }, {191}},
        {[](NetWriter& w) { w.WriteAngle({0, -1}); }, {64}},
        {[](NetWriter& w) { w.WriteAngle({-1, 0}); }, {255}},
        {[](NetWriter& w) { w.WriteTenths(0.25f); }, {2}},
        {[](NetWriter& w) { w.WriteTenths(0.75f); }, {8}},
        {[](NetWriter& w) { w.WriteTenths(30); }, {255}},
        {[](NetWriter& w) { w.WriteTime(-3); }, {0, 0}},
        {[](NetWriter& w) { w.WriteTime(60.04f); }, {0x58, 0x02}},
    };
    for (const auto& each : cases) {
        // A writer that was asked for no room at all must still take the bytes.
        NetWriter writer(0);
        each.Write(writer);
        EXPECT_EQ(writer.ToArray(), each.Expected) << "case " << &each - cases;
    }
}

TEST(NetCodec, ReadsBackWhatWasWritten) {
    NetWriter writer(1);
    // A request for less is raised to 16 bytes, which leaves the values below to make the writer
    // grow.
    EXPECT_EQ(writer.Capacity(), 16);
    writer.WriteSByte(-5);
    writer.WriteShort(-300);
    writer.WriteUShort(65000);
    writer.WriteInt(-70000);
    writer.WriteULong(~0ull - 1);
    writer.WriteFloat(std::numeric_limits<float>::quiet_NaN());
    writer.WriteVector2({0.1f, -7});
    writer.WriteQVector2({1.23f, -4.56f});
    writer.WriteAngle({0, 1});
    writer.WriteTime(12.3f);
    writer.WriteString("Şişli");
    writer.WriteString("\xC5"); // an incomplete UTF-8 character
    writer.WriteBytes(Bytes{1, 2, 3});
    EXPECT_EQ(writer.Capacity(), 64);

    const Bytes message = writer.ToArray();
    NetReader reader(message);
    EXPECT_EQ(reader.ReadSByte(), -5);
    EXPECT_EQ(reader.ReadShort(), -300);
    EXPECT_EQ(reader.ReadUShort(), 65000);
    EXPECT_EQ(reader.ReadInt(), -70000);
    EXPECT_EQ(reader.ReadULong(), ~0ull - 1);
    // NaN passes through a plain float unchanged. It does not equal itself, so it needs a check of
    // its own.
    EXPECT_TRUE(std::isnan(reader.ReadFloat()));
    EXPECT_EQ(reader.ReadVector2(), Vec2(0.1f, -7));
    EXPECT_EQ(reader.ReadQVector2(), Vec2(1.23f, -4.56f));
    // An angle has just 256 steps, so it comes back slightly turned: 191 of 255 gives about
    // (0.006, 0.99998).
    EXPECT_NEAR(reader.ReadAngle().y, 1, 0.001f);
    EXPECT_EQ(reader.ReadTime(), 12.3f);
    EXPECT_EQ(reader.ReadString(), "Şişli");
    // Broken text does not fail the message. The reader gets the Unicode replacement character in
    // its place.
    EXPECT_EQ(reader.ReadString(), "\uFFFD");
    EXPECT_EQ(reader.ReadBytes(), (Bytes{1, 2, 3}));
    EXPECT_TRUE(reader.AtEnd());

    writer.Reset();
    EXPECT_EQ(writer.Length(), 0);
    EXPECT_EQ(writer.Capacity(), 64); // the writer keeps its memory
    // The length has to fit in two bytes, so longer text is cut to 65535 bytes. The two extra
    // bytes are the length itself.
    writer.WriteString(std::string(70'000, 'x'));
    EXPECT_EQ(writer.Length(), 2 + 65'535);
}

TEST(NetCodec, RefusesToReadPastTheEnd) {
    const Bytes message{0, 0, 0, 0, 9, 0, 7, 1};
    // The reader starts at byte 6 and is offered 100 bytes, but its range is cut to the two that
    // exist. Positions in error messages count from the start of the whole message.
    NetReader reader(message, 6, 100);
    EXPECT_EQ(reader.Remaining(), 2);
    try {
        reader.ReadInt();
        FAIL();
    } catch (const NetReadError& error) {
        EXPECT_STREQ(error.what(), "NetReader: message too short (4 bytes at 6/8)");
    }
    EXPECT_TRUE(reader.ReadBool()); // a failed read consumes nothing
    NetReader text(message, 4, 4);
    EXPECT_THROW(text.ReadString(), NetReadError);
    // The string claims nine bytes and two are left. Its length had already been read by then, so
    // the position has moved from 4 to 6.
    EXPECT_EQ(text.Position(), 6);
    EXPECT_THROW(NetReader({}).ReadByte(), NetReadError);
}
} // namespace
