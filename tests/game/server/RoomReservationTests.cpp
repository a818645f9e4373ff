/*
 * Feeds a RoomReservation with the JSON a heartbeat's answer would contain, without a server or a
 * network. Hear passes on an offer together with the phase the server claims to be in, and Held
 * names the match that is reserved afterwards. Reservations also write to NetSession, which holds
 * the required room code and the finished matches for the whole process.
 */
#include "game/server/RoomReservation.h"

#include "engine/store/Json.h"
#include "game/net/session/NetSession.h"
#include "game/player/ModeCatalog.h"
#include "tests/game/GameFolder.h"

#include <gtest/gtest.h>

namespace {
struct RoomReservationTest : testing::Test {
    GameFolder folder;
    RoomReservation room;

    enum Phase { Lobby, Countdown, Match };
    // Lobby and Countdown become two flags, and Match is the case where both are false. The final
    // 4 is the most players the server takes.
    void Hear(std::string_view offer, Phase phase = Lobby) {
        room.ApplyReservation(*Json::Parse(offer), phase == Lobby, phase == Countdown, 4);
    }
    std::string Held() const { return room.Held() ? room.Held()->Match : "none"; }
};

TEST_F(RoomReservationTest, ReadsAReservation) {
    // The code is trimmed and put in capitals, 99 expected players are limited to 4, and -3 bots
    // become 0.
    Hear(R"({"id":"m1","room":" abcd12 ","mode":"race","epoch":2,"expected":99,"fill":"slots","bots":-3})");
    ASSERT_TRUE(room.Held());
    EXPECT_EQ(room.Held()->Code, "ABCD12");
    EXPECT_EQ(NetSession::RequiredRoom, "ABCD12");
    EXPECT_EQ(room.Held()->Mode->Id, "race");
    EXPECT_EQ(room.Held()->Expected, 4);
    EXPECT_EQ(room.Held()->Bots, 0);

    // Without `fill` the number of bots is ignored and reads -1. Tournament falls back to sumo,
    // and a missing `expected` counts as 1.
    Hear(R"({"id":"m2","room":"EFGH34","mode":"tournament","bots":3})");
    EXPECT_EQ(Held(), "m2") << "one takes the place of the other";
    EXPECT_EQ(room.Held()->Mode->Id, "sumo");
    EXPECT_EQ(room.Held()->Expected, 1);
    EXPECT_EQ(room.Held()->Bots, -1);
    // A replaced match was never played, so it is not marked as finished.
    EXPECT_FALSE(NetSession::IsFinishedMatch("m1"));
}

TEST_F(RoomReservationTest, IgnoresInvalidReservations) {
    // One character too many for an id as well as for a code.
    const std::string endless(65, 'x');
    for (const std::string& offer :
         {std::string(R"({"id":"m1"})"), std::string(R"({"room":"ABCD12"})"), std::string(R"({"id":"","room":"A"})"),
          std::string(R"({"id":[],"room":{}})"), R"({"id":"m1","room":")" + endless + R"("})",
          R"({"id":")" + endless + R"(","room":"ABCD12"})"}) {
        Hear(offer);
        EXPECT_EQ(Held(), "none") << offer;
    }
}

TEST_F(RoomReservationTest, StartsAndEndsOnlyBetweenMatches) {
    const char* const offer = R"({"id":"m1","room":"ABCD12"})";
    Hear(offer, Match);
    EXPECT_EQ(Held(), "none");
    Hear(offer, Countdown);
    EXPECT_EQ(Held(), "m1");
    // A null offer releases the reservation in the lobby alone; a countdown or match in progress
    // keeps it.
    Hear("null", Countdown);
    Hear("null", Match);
    EXPECT_EQ(Held(), "m1");
    Hear("null");
    EXPECT_EQ(Held(), "none");
    EXPECT_EQ(room.Done(), "m1");
    EXPECT_EQ(NetSession::RequiredRoom, "");
    EXPECT_TRUE(NetSession::IsFinishedMatch("m1"));
    // The backend may repeat an offer before it has heard that the match is done, and this must
    // not reserve the server again.
    Hear(offer);
    EXPECT_EQ(Held(), "none") << "it is over";
}
} // namespace
