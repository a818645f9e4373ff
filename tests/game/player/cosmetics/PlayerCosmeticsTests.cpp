/*
 * Buying, wearing and repairing cosmetics are tested here on a real profile with a frozen clock.
 * The showcase and its discounts depend on the day, a purchase goes through the wallet and is worn
 * at once, and changes of the look are announced and counted as outfits. Loading a profile again
 * brings its owned, new and worn items back in line with the catalog and the player's level.
 */
#include "game/player/PlayerLook.h"
#include "game/player/PlayerWallet.h"
#include "game/player/cosmetics/PlayerCosmetics.h"
#include "game/player/progress/PlayerStats.h"
#include "tests/game/player/PlayerTest.h"

#include <gmock/gmock.h>

namespace {
using testing::ElementsAre;

struct Wardrobe : PlayerTest {
    // The id must be in the catalog, since the result is dereferenced unchecked.
    static const CosmeticDef& Item(std::string_view id) { return *CosmeticCatalog::Find(id); }
    // Writes straight into the profile, so nothing is paid, counted or marked as new.
    static void Own(std::string_view id) { Profile().Cosmetics.emplace_back(id); }
};
} // namespace

TEST_F(Wardrobe, ShowsTheSameOffersToEveryone) {
    const auto ids = [] {
        std::vector<std::string> shown;
        for (const CosmeticDef* item : PlayerCosmetics::Showcase()) shown.push_back(item->Id);
        return shown;
    };
    EXPECT_THAT(ids(), ElementsAre("hat.cowboy", "acc.eyepatch", "eyes.angry", "skin.watermelon"));
    // Items in the showcase are a fifth cheaper: the cowboy hat costs 1200 on the next day, when
    // it is no longer shown, and 960 today. The devil hat has its full price until its own day.
    EXPECT_EQ(PlayerCosmetics::PriceOf(Item("hat.cowboy")), Price::Damla(960));
    EXPECT_EQ(PlayerCosmetics::PriceOf(Item("acc.eyepatch")), Price::Damla(300)); // the price is rounded from 304
    EXPECT_EQ(PlayerCosmetics::PriceOf(Item("skin.watermelon")), Price::Kristal(52));
    EXPECT_EQ(PlayerCosmetics::PriceOf(Item("hat.devil")), Price::Damla(1350));
    GoTo(FirstDay + 1);
    EXPECT_THAT(ids(), ElementsAre("hat.devil", "skin.flowers", "eyes.monster", "hat.wizard"));
    EXPECT_EQ(PlayerCosmetics::PriceOf(Item("hat.cowboy")), Price::Damla(1200));
}

TEST_F(Wardrobe, WearsANewItemAtOnce) {
    std::map<std::string, int> counted;
    PlayerStats::Changed.Add([&](std::string_view key, int amount, int) { counted[std::string(key)] += amount; });
    EXPECT_FALSE(PlayerCosmetics::Buy(Item("hat.chef")));  // costs more than the player has
    EXPECT_FALSE(PlayerCosmetics::Buy(Item("hat.party"))); // not for sale: comes with level 2
    EXPECT_TRUE(PlayerCosmetics::Buy(Item("hat.cap")));
    EXPECT_FALSE(PlayerCosmetics::Buy(Item("hat.cap")));
    // The cap took 180 of the 250 Damla, and it was paid only once although it was ordered twice.
    EXPECT_EQ(PlayerWallet::Damla(), 70);
    EXPECT_EQ(PlayerLook::Outfit().Hat, "hat.cap");
    EXPECT_EQ(PlayerCosmetics::NewTotal(), 0);
    // The refused purchases leave no trace in the statistics.
    EXPECT_EQ(counted, (std::map<std::string, int>{{"cosmetics_owned", 1}, {"outfits", 1}, {"cosmetics_bought", 1}}));
}

TEST_F(Wardrobe, ReportsOnlyVisibleChanges) {
    int looks = 0;
    PlayerLook::Changed.Add([&] { ++looks; });
    Own("eyes.dot");
    // Wearing what is already worn succeeds without an event, as does emptying an empty slot. The
    // crown is refused because the player does not own it.
    EXPECT_TRUE(PlayerCosmetics::Equip(&Item("eyes.classic")));
    PlayerCosmetics::Unequip(CosmeticSlot::Hat);
    EXPECT_FALSE(PlayerCosmetics::Equip(&Item("hat.crown")));
    EXPECT_EQ(looks, 0);
    EXPECT_TRUE(PlayerCosmetics::Equip(&Item("eyes.dot")));
    // Eyes cannot be empty, so taking them off puts the default back, which is a second visible
    // change.
    PlayerCosmetics::Unequip(CosmeticSlot::Eyes);
    EXPECT_EQ(Profile().Eyes, "eyes.classic");
    EXPECT_EQ(looks, 2);
    EXPECT_EQ(PlayerStats::Get(Stat::Outfits), 2);
    EXPECT_FALSE(PlayerStats::HasUnsaved());

    Own("hat.cap");
    PlayerCosmetics::Equip(&Item("hat.cap"));
    // Each slot is judged separately: the crown is not owned, so the cap stays, and the unknown
    // skin is ignored. The empty mouth becomes the default. The whole look counts as one change,
    // the fourth after the cap.
    PlayerCosmetics::EquipLook({"hat.crown", "", "eyes.dot", "", "skin.gone"});
    EXPECT_EQ(PlayerCosmetics::Look(), (CosmeticLook{"hat.cap", "", "eyes.dot", "mouth.smile", ""}));
    EXPECT_EQ(looks, 4);
}

TEST_F(Wardrobe, IsRepairedWhenAProfileIsLoaded) {
    PlayerProfile& profile = Profile();
    profile.Xp = 3300; // enough for level 12
    profile.Cosmetics = {"hat.gone", "hat.cap", "eyes.dot"};
    profile.NewCosmetics = {"hat.gone", "hat.crown", "hat.cap"};
    profile.Hat = "hat.crown";
    profile.Eyes = "hat.cap";
    profile.Mouth = "mouth.big";
    GuestAccount::Save();
    // The repair happens on loading, so the damaged profile has to be saved first.
    Restart();
    // The unknown hat is dropped, and the seven rewards up to level 12 are added behind the items
    // already owned.
    EXPECT_THAT(profile.Cosmetics, ElementsAre("hat.cap", "eyes.dot", "hat.party", "hat.cat_ears", "hat.flower_crown",
                                               "acc.round_glasses", "eyes.sparkle", "mouth.big", "skin.dots"));
    // The crown loses its mark because it is not owned. The cap keeps its own, and the seven
    // rewards are marked as new, which makes eight.
    EXPECT_THAT(profile.NewCosmetics, ElementsAre("hat.cap", "hat.party", "hat.cat_ears", "hat.flower_crown",
                                                  "acc.round_glasses", "eyes.sparkle", "mouth.big", "skin.dots"));
    // A hat in the slot for eyes gives way to the default. The mouth is owned only as a level
    // reward, so rewards must be granted before worn items are checked.
    EXPECT_EQ(PlayerCosmetics::Look(), (CosmeticLook{"", "", "eyes.classic", "mouth.big", ""}));
    EXPECT_EQ(PlayerCosmetics::NewCount(CosmeticSlot::Hat), 4);
    PlayerCosmetics::MarkSeen(Item("hat.cap"));
    EXPECT_EQ(PlayerCosmetics::NewTotal(), 7);
    EXPECT_EQ(PlayerCosmetics::NextLevelReward(12)->Id, "hat.antenna");
}
