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

// A new player on a quiet Wednesday noon, the third day of the first season, with files of his own
// and nothing but the built-in tables.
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
    // As a file from outside would come in.
    static void Restart() {
        GuestAccount::UseSlot(GuestAccount::Slot());
        GuestAccount::EnsureLoaded();
    }

    TemporaryFolder folder;
};
