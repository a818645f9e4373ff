/*
 * Checks the rules that turn a creature class, a level and a role into stats, counter factors,
 * hatch results and looks. Most tests read the built-in tables, while the last one puts JSON files
 * in the game folder and expects them to take over. Random results are reproducible because each
 * roll takes its number from a seeded generator that the test passes in, so the order of the rolls
 * matters.
 */
#include "game/player/norbles/NorbleClasses.h"

#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "game/player/cosmetics/SkinCatalog.h"
#include "tests/game/GameFolder.h"

#include <gtest/gtest.h>

TEST(NorbleClasses, GrowStrongerUpToTheHighestLevel) {
    const GameFolder game;
    const NorbleClassDef& jelly = *NorbleClasses::Find("jelly");
    // Levels below 1 are treated as level 1, which has no bonus, so the speed of the class comes
    // back unchanged.
    for (const int level : {-1, 0, 1}) {
        const NorbleStats stats = NorbleClasses::StatsFor(jelly, level);
        EXPECT_EQ(stats.MaxSpeed, jelly.MaxSpeed);
        EXPECT_EQ(stats.Bonus, 0);
    }
    // Each level above the first adds 0.015. Level 9 gives 0.06, which is four such steps, so it
    // is held at level 5.
    const NorbleStats second = NorbleClasses::StatsFor(jelly, 2), best = NorbleClasses::StatsFor(jelly, 9);
    EXPECT_FLOAT_EQ(second.Bonus, 0.015f);
    EXPECT_FLOAT_EQ(best.Bonus, 0.06f);
    EXPECT_FLOAT_EQ(best.MaxSpeed, 5.671f);
    EXPECT_FLOAT_EQ(best.Mass, 1.2296f);
    // The bonus works downwards on cooldowns, while the ability power below does not depend on it
    // at all.
    EXPECT_FLOAT_EQ(best.DashCooldown, 0.94f);
    EXPECT_FLOAT_EQ(best.AbilityCooldown, 5.17f);
    EXPECT_EQ(best.AbilityPower, jelly.AbilityPower);
}

TEST(NorbleClasses, EveryRoleBeatsOneRoleAndLosesToAnother) {
    const NorbleCollectionConfig config;
    for (int role = 0; role < NorbleRoles::Count; ++role) {
        const auto attacker = static_cast<NorbleRole>(role);
        // Beats() and LosesTo() must undo each other. If one role were changed in only one of
        // them, this check would fail for it.
        EXPECT_EQ(NorbleRoles::LosesTo(NorbleRoles::Beats(attacker)), attacker);
        EXPECT_EQ(config.CounterFactor(attacker, NorbleRoles::Beats(attacker)), 1.15f);
        EXPECT_EQ(config.CounterFactor(NorbleRoles::Beats(attacker), attacker), 0.87f);
        EXPECT_EQ(config.CounterFactor(attacker, attacker), 1);
    }
    EXPECT_EQ(config.CounterFactor(NorbleRole::Heavy, NorbleRole::Striker), 1.15f);
    // Heavy neither beats nor loses to Agile, so this pair is neutral although the roles differ.
    EXPECT_EQ(config.CounterFactor(NorbleRole::Heavy, NorbleRole::Agile), 1);
}

TEST(NorbleClasses, HatchByRarityFromOneRandomNumber) {
    const GameFolder game;
    const EggDef& common = *NorbleClasses::FindEgg("common");
    const EggDef& legend = *NorbleClasses::FindEgg("legend");
    EXPECT_FLOAT_EQ(NorbleClasses::HatchChance(common, *NorbleClasses::Find("chrome")), 0.35f);
    EXPECT_FLOAT_EQ(NorbleClasses::HatchChance(common, *NorbleClasses::Find("gold")), 0.005f);
    EXPECT_EQ(NorbleClasses::HatchChance(legend, *NorbleClasses::Find("jelly")), 0);

    // The seeds give the random numbers 0.726, 0.817 and 0.768, and 0.953 and 0.411.
    SeededRandom zero(0), other(77);
    EXPECT_EQ(NorbleClasses::Roll(common, zero).Id, "pearl");
    EXPECT_EQ(NorbleClasses::Roll(legend, zero).Id, "lava");
    // This is the third number of seed 0, so the two rolls above have taken exactly one number
    // each. A roll that took more would shift every later result.
    EXPECT_EQ(zero.Next(), 1649316166);
    EXPECT_EQ(NorbleClasses::Roll(common, other).Id, "ink");
    EXPECT_EQ(NorbleClasses::Roll(legend, other).Id, "ink");

    EggDef empty = common;
    // These odds leave nothing to choose from, as none is above zero. The roll must still return a
    // class, and that is jelly.
    empty.Odds = {0, -5};
    EXPECT_EQ(NorbleClasses::Roll(empty, zero).Id, "jelly");
    empty.Odds = {0, 1}; // most random numbers are above all chances
    EXPECT_EQ(NorbleClasses::Roll(empty, zero).Id, "water");
}

TEST(NorbleClasses, LookMoreSpecialWithEveryLevel) {
    const GameFolder game;
    const NorbleClassDef& lava = *NorbleClasses::Find("lava");
    const NorbleStyle plain = SkinCatalog::BuildStyle("lava", "blue");
    // The variant needs level 2, so at level 1 the request for it changes nothing. Level 2 alone
    // changes nothing either.
    EXPECT_EQ(NorbleClasses::BuildStyle("lava", "blue", 1, true), plain);
    EXPECT_EQ(NorbleClasses::BuildStyle("lava", "blue", 2, false), plain);

    const NorbleStyle variant = NorbleClasses::BuildStyle("lava", "blue", 2, true);
    EXPECT_EQ(variant.BaseColor, lava.VariantBase);
    EXPECT_EQ(variant.AccentColor, lava.VariantAccent);
    // A variant replaces the base and accent colours only. Gloss and glow are still those of the
    // plain style.
    EXPECT_EQ(variant.GlossColor, plain.GlossColor);
    EXPECT_EQ(variant.InnerGlow, plain.InnerGlow);

    const NorbleStyle glowing = NorbleClasses::BuildStyle("lava", "blue", 3, true);
    // The plain red part is 0.5, so the step adds 0.25 * (1 - 0.5) = 0.125.
    EXPECT_FLOAT_EQ(glowing.RimColor.R, 0.625f); // a quarter of the way to white
    EXPECT_FLOAT_EQ(glowing.RimIntensity, 0.85f);
    EXPECT_FLOAT_EQ(glowing.InnerGlow, 0.8f);
    // It has no glow at level 1.
    EXPECT_FLOAT_EQ(NorbleClasses::BuildStyle("chrome", "blue", 5, false).InnerGlow, 0.75f);
    // An unknown class becomes jelly and an unknown colour becomes blue, so a style can be built
    // from any saved ids.
    EXPECT_EQ(NorbleClasses::BuildStyle("gone", "gone", 1, false), SkinCatalog::BuildStyle("jelly", "blue"));
}

TEST(NorbleClasses, FilesReplaceTheBuiltInTables) {
    const GameFolder game;
    game.Ship("Quorbel/Norbles/Class_tar.json", R"({"Id": "tar", "Material": 7, "Order": 2, "Mass": 1.5,
                                                    "VariantBase": [0.5, 0, 0.25]})");
    game.Ship("Quorbel/Norbles/Class_wax.json", R"({"Id": "wax", "Order": 1})");
    // Material 7 is accepted above and 8 is not. The class is left out with one log message, and
    // the others still load.
    game.Ship("Quorbel/Norbles/Class_bad.json", R"({"Id": "bad", "Material": 8})");
    // Both lists have one entry, which covers Common. Rare is not in them and keeps its built-in
    // price of 200 Damla.
    game.Ship("Quorbel/Norbles/NorbleCollection.json",
              R"({"StarterClass": "tar", "CopyCurrency": [1], "CopyPrice": [7]})");
    const Log::Recorder log;
    ASSERT_EQ(NorbleClasses::All().size(), 2u);
    // The list is sorted by Order, so wax with 1 comes before tar with 2.
    EXPECT_EQ(NorbleClasses::All()[0].Id, "wax");
    // An unknown id gives the starter class, which the collection file has set to tar.
    const NorbleClassDef& tar = NorbleClasses::OrDefault("gone");
    EXPECT_EQ(tar.Id, "tar");
    EXPECT_EQ(tar.Mass, 1.5f);
    EXPECT_EQ(tar.VariantBase, Color(0.5f, 0, 0.25f));
    EXPECT_EQ(NorbleClasses::Config().CopyPriceOf(Rarity::Common), Price::Kristal(7));
    EXPECT_EQ(NorbleClasses::Config().CopyPriceOf(Rarity::Rare), Price::Damla(200));
    EXPECT_EQ(log.Count("Class_bad left out"), 1);
    EXPECT_EQ(log.Count("[Quorbel]"), 1);
    EXPECT_EQ(NorbleClasses::Eggs().size(), 3u); // without a file, the built-in ones apply
    EXPECT_TRUE(NorbleClasses::FindEgg("chest")->IsFree());
}
