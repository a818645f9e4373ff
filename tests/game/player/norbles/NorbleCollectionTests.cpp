/*
 * Checks the creature collection in the player's profile: copies come in from eggs, chests and
 * purchases, three of one level merge into one of the next, and owned creatures can be worn. The
 * tests set copy counts directly in the profile, then call the collection and compare counts,
 * wallet and look. Prices and the daily chest depend on the current day, so GoTo() must come
 * before those calls.
 */
#include "game/player/PlayerLook.h"
#include "game/player/PlayerWallet.h"
#include "game/player/norbles/NorbleCollection.h"
#include "tests/game/player/PlayerTest.h"

#include <gmock/gmock.h>

namespace {
using testing::ElementsAre;

struct Collection : PlayerTest {
    // Index 0 holds the copies of level 1. A creature without an entry gets one, so a test can
    // assign counts to one the player does not own yet.
    static std::vector<int>& Counts(std::string_view id) { return NorbleCollection::GetOrAdd(Profile(), id).Counts; }
};
} // namespace

TEST_F(Collection, MergesThreeCopiesIntoOneOfTheNextLevel) {
    int looks = 0;
    PlayerLook::Changed.Add([&] { ++looks; });
    Counts("jelly") = {3, 0, 0, 0, 0};
    EXPECT_FALSE(NorbleCollection::SetVariant("jelly", true)); // the variant needs level 2
    const auto merged = NorbleCollection::Merge("jelly");
    ASSERT_TRUE(merged);
    EXPECT_TRUE(merged->LevelUp);
    EXPECT_FLOAT_EQ(merged->BonusAfter, 0.015f);
    EXPECT_THAT(Counts("jelly"), ElementsAre(0, 1, 0, 0, 0));
    // The refused SetVariant() call above left no trace, so it is the merge to level 2 that puts
    // the variant on. This is also the one look change counted below.
    EXPECT_TRUE(NorbleCollection::WearsVariant("jelly"));
    EXPECT_EQ(looks, 1);

    Counts("jelly") = {3, 4, 0, 0, 0};
    // Level 2 was already owned, so turning three level 1 copies into a fifth level 2 copy is no
    // level up.
    EXPECT_FALSE(NorbleCollection::Merge("jelly")->LevelUp); // merges the lowest level first
    EXPECT_THAT(Counts("jelly"), ElementsAre(0, 5, 0, 0, 0));
    // Two copies are one too few, and the nine of the highest level have no next level to merge
    // into.
    Counts("jelly") = {2, 0, 0, 0, 9};
    EXPECT_FALSE(NorbleCollection::Merge("jelly"));
}

TEST_F(Collection, OpensTheChestOnceADay) {
    const EggDef* chest = NorbleClasses::DailyChest();
    for (int day = FirstDay; day < FirstDay + 40; ++day) {
        GoTo(day);
        const int before = PlayerWallet::Damla();
        const auto hatched = NorbleCollection::Hatch(chest);
        ASSERT_TRUE(hatched);
        EXPECT_TRUE(hatched->Damla >= 30 && hatched->Damla <= 80 && hatched->Damla % 5 == 0) << hatched->Damla;
        EXPECT_EQ(PlayerWallet::Damla(), before + hatched->Damla);
        EXPECT_NE(hatched->Class->Rarity, Rarity::Legendary);
        // The second attempt on the same day fails, and GoTo() makes the chest available again in
        // the next round.
        EXPECT_FALSE(NorbleCollection::Hatch(chest));
    }
    EXPECT_GT(NorbleCollection::OwnedCount(), 2); // the chest gives different creatures
}

TEST_F(Collection, OffersTheEggOfTheDayAtALowerPrice) {
    const std::pair<const char*, int> deals[] = {{"common", 225}, {"rare", 750}, {"legend", 90}};
    GoTo(20'000);
    EXPECT_EQ(NorbleCollection::DealEgg()->Id, "legend");
    for (int day = 20'000; day < 20'003; ++day) {
        GoTo(day);
        for (const auto& [id, price] : deals) {
            const EggDef& egg = *NorbleClasses::FindEgg(id);
            // The address is compared, so DealEgg() has to return the egg of the table and not a
            // copy of it.
            const bool isDeal = NorbleCollection::DealEgg() == &egg;
            EXPECT_EQ(NorbleCollection::DealPrice(egg).Amount, isDeal ? price : egg.PriceAmount) << day << id;
        }
    }
    // The day matters here: legend is the deal, so common has its full price. At its deal price of
    // 225 the 250 Damla would be enough and the purchase would go through.
    GoTo(20'000);
    EXPECT_FALSE(NorbleCollection::Hatch(NorbleClasses::FindEgg("common"))); // the player cannot afford 300 Damla
    EXPECT_EQ(PlayerWallet::Damla(), 250);
    EXPECT_EQ(Profile().Hatches, 0);
}

TEST_F(Collection, SellsCopiesOfOwnedCreaturesOnly) {
    // One Damla is affordable, so the refusal comes from not owning gold.
    EXPECT_FALSE(NorbleCollection::BuyCopy("gold", Price::Damla(1)));
    EXPECT_EQ(PlayerWallet::Damla(), 250);
    EXPECT_EQ(NorbleCollection::CopyOfTheDay().Id, "jelly");
    // Ink has two of the three copies it needs, which puts it ahead of jelly.
    Counts("ink") = {2, 0, 0, 0, 0}; // this creature is closer to its next merge
    EXPECT_EQ(NorbleCollection::CopyOfTheDay().Id, "ink");
    const auto copy = NorbleCollection::BuyCopy("ink", Price::Damla(200));
    ASSERT_TRUE(copy);
    EXPECT_EQ(copy->Copies, 3);
    EXPECT_FALSE(copy->IsNew);
    EXPECT_EQ(PlayerWallet::Damla(), 50);
}

TEST_F(Collection, MarksNewCreaturesUntilTheyAreSeen) {
    const auto first = NorbleCollection::AddCopy("lava");
    EXPECT_TRUE(first->IsNew);
    EXPECT_EQ(NorbleCollection::AttentionCount(), 1);
    // The result says whether this copy was the first one, while IsNew() stays true for the
    // creature until MarkSeen() is called.
    EXPECT_FALSE(NorbleCollection::AddCopy("lava")->IsNew);
    EXPECT_TRUE(NorbleCollection::IsNew("lava"));
    NorbleCollection::MarkSeen("lava");
    EXPECT_EQ(NorbleCollection::AttentionCount(), 0);
    EXPECT_TRUE(NorbleCollection::Equip("lava"));
    EXPECT_FALSE(NorbleCollection::Equip("gold"));
    EXPECT_EQ(PlayerLook::Class().Id, "lava");
    // An id that is not a known class gives no result.
    EXPECT_FALSE(NorbleCollection::AddCopy("granite"));
}

TEST_F(Collection, RepairsDataOfOtherVersions) {
    PlayerProfile& profile = Profile();
    // The entries are an unknown class, a list with too many levels, an empty list and a negative
    // count. For ink, the 2 beyond level 5 moves down to level 5 and the -4 counts as 0, which
    // gives 1, 0, 0, 0, 2.
    profile.Norbles = {{"granite", {1}}, {"ink", {1, 0, 0, 0, 0, 2, -4}}, {"gold", {}}, {"lava", {-3, 0, 0, 0, 0}}};
    profile.Style = "gold";
    NorbleCollection::Repair(profile);
    EXPECT_EQ(NorbleCollection::Entry("granite"), nullptr);
    EXPECT_THAT(Counts("ink"), ElementsAre(1, 0, 0, 0, 2));
    // Jelly was not in the data. The repair adds one copy, so the player has something to wear.
    EXPECT_THAT(Counts("jelly"), ElementsAre(1, 0, 0, 0, 0));
    EXPECT_EQ(profile.Style, "jelly"); // the player has no copy of gold
    // The first copy makes 1 and not -2, so the negative count was raised to 0.
    EXPECT_EQ(NorbleCollection::AddCopy("lava")->Copies, 1);
}
