/*
 * Choosing a mode needs a current account and a known id. A real change is saved and announced
 * once.
 */
#include "game/player/ModeCatalog.h"

#include "game/player/GuestAccount.h"
#include "tests/game/GameFolder.h"

#include <gtest/gtest.h>

TEST(ModeCatalog, RemembersTheChosenMode) {
    const GameFolder game;
    int changes = 0, saves = 0;
    EXPECT_EQ(ModeCatalog::Selected().Id, "sumo");
    EXPECT_FALSE(ModeCatalog::Select("race")); // there is no player yet

    GuestAccount::Create("Blob");
    ModeCatalog::Changed.Add([&] { ++changes; });
    GuestAccount::Saved.Add([&] { ++saves; });
    EXPECT_FALSE(ModeCatalog::Select("gone"));
    EXPECT_TRUE(ModeCatalog::Select("sumo"));
    // Neither the unknown id nor the mode already selected saves or announces anything, though
    // Select answers false to one and true to the other.
    EXPECT_EQ(changes + saves, 0);
    EXPECT_TRUE(ModeCatalog::Select("playground"));
    EXPECT_EQ(changes, 1);
    EXPECT_EQ(saves, 1);
    EXPECT_EQ(ModeCatalog::Selected().Kind, GameModeKind::Playground);

    // With an unknown id stored, Selected answers with the fallback, and Repair writes that
    // fallback into the account.
    GuestAccount::Current()->Mode = "gone";
    EXPECT_EQ(ModeCatalog::Selected().Id, "sumo");
    ModeCatalog::Repair(*GuestAccount::Current());
    EXPECT_EQ(GuestAccount::Current()->Mode, "sumo");
}
