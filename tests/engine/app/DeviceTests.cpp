/*
 * Checks that the device facts are filled in, that graphics facts set later show until a reset,
 * and that the unique id outlives the settings held in memory.
 */
#include "engine/app/Device.h"
#include "engine/store/SettingsStore.h"
#include "tests/support/TemporaryFolder.h"

#include <gtest/gtest.h>

TEST(Device, DescribesItself) {
    const DeviceFacts& facts = Device::Facts();
    for (const std::string& text : {facts.Platform, facts.Model, facts.OperatingSystem, facts.Version})
        EXPECT_FALSE(text.empty());
    EXPECT_GT(facts.MemoryMegabytes, 100);
    EXPECT_GE(facts.Processors, 1);
    Device::SetGraphics({.Name = "Card", .MemoryMegabytes = 2000});
    EXPECT_EQ(Device::Facts().Graphics.Name, "Card");
    Device::ResetStatics();
    EXPECT_EQ(Device::Facts().Graphics.Name, "");
}

TEST(Device, KeepsItsId) {
    const TemporaryFolder folder;
    const std::string id = Device::UniqueId();
    EXPECT_EQ(id.size(), 32u);
    SettingsStore::ResetStatics(); // simulates a restart of the game
    // An id made afresh after the reset would differ from the first one.
    EXPECT_EQ(Device::UniqueId(), id);
}
