/*
 * Pins the codes made from player ids, and checks how codes are displayed and how typed ones are
 * cleaned up or refused.
 */
#include "game/backend/FriendCodes.h"

#include <gtest/gtest.h>

TEST(FriendCodes, NeverChangeForAPlayer) {
    EXPECT_EQ(FriendCodes::FromPlayerId("abc"), "7ZHT5GEL");
    EXPECT_EQ(FriendCodes::FromPlayerId(""), "PE4P5BCF");
    // An empty id gives the same code as "guest".
    EXPECT_EQ(FriendCodes::FromPlayerId("guest"), "PE4P5BCF");
}

TEST(FriendCodes, AreReadInAnySpelling) {
    EXPECT_EQ(FriendCodes::Pretty("7ZHT5GEL"), "NORBLE-7ZHT-5GEL");
    // With only seven characters this is no full code, so it is shown unchanged.
    EXPECT_EQ(FriendCodes::Pretty("7ZHT5GE"), "7ZHT5GE");
    for (const char* typed : {"NORBLE-7ZHT-5GEL", "7zht5gel", " norble 7zht- 5gel\n", "7Z-HT 5G-EL"})
        EXPECT_EQ(FriendCodes::Normalize(typed), "7ZHT5GEL") << typed;
    for (const char* typed : {"", "NORBLE", "7ZHT5GE", "7ZHT5GELA", "7ZHT5GE0", "7ZHT5GEI", "7ZHT_5GEL", "7ZHT5GÉL"})
        EXPECT_EQ(FriendCodes::Normalize(typed), std::nullopt) << typed;
}
