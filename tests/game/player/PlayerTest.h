#pragma once

#include "engine/base/Clock.h"
#include "engine/base/DeviceLocale.h"
#include "engine/base/Log.h"
#include "engine/base/Statics.h"
#include "engine/store/Resources.h"
#include "game/player/GuestAccount.h"
#include "game/player/PlayerProfile.h"
#include "tests/support/TemporaryFolder.h"

#include <gtest/gtest.h>

// A new player with an empty folder and only the built-in tables. It is noon on an ordinary Wednesday, the third day of
// the first season.
struct PlayerTest : testing::Test {
    static constexpr int FirstDay = 20740;

    PlayerTest() {
        Resources::SetFolder(folder / "resources");
        DeviceLocale::Set("en");
        GoTo(FirstDay);
        GuestAccount::Create("Deniz");
    }
    ~PlayerTest() override { Statics::ResetAll(); }

    static void GoTo(int day, int secondOfDay = 12 * 3600) {
        Clock::FreezeUtc((std::int64_t{day} * 86'400 + secondOfDay) * 1000);
    }
    static PlayerProfile& Profile() { return *GuestAccount::Current(); }
    // Loads the player's file again, as after a restart.
    static void Restart() {
        GuestAccount::UseSlot(GuestAccount::Slot());
        GuestAccount::EnsureLoaded();
    }

    TemporaryFolder folder;
};
