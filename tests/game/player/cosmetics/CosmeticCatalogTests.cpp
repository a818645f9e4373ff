/*
 * The cosmetic tables must be consistent, and looks must cope with ids they do not know. The first
 * test walks the whole built-in table, while the last one ships a single file that takes its
 * place. Between them, looks are built step by step with With, and the source of an item is turned
 * into text.
 */
#include "game/player/cosmetics/CosmeticCatalog.h"

#include "tests/game/GameFolder.h"

#include <gtest/gtest.h>
#include <set>

TEST(CosmeticCatalog, EveryItemIsObtainableAndInOrder) {
    const GameFolder game;
    std::set<std::string> ids;
    int order = 0;
    const CosmeticDef* before = nullptr;
    for (const CosmeticDef& item : CosmeticCatalog::All()) {
        // Order counts from 0 within a slot and restarts when the slot changes, so the items of a
        // slot have to stand together in the table.
        order = before && before->Slot == item.Slot ? order + 1 : 0;
        EXPECT_EQ(item.Order, order) << item.Id;
        // The insertion reports false for an id that is already in the set, which catches
        // duplicates.
        EXPECT_TRUE(ids.insert(item.Id).second) << item.Id;
        // Comparing two conditions checks both directions: a shop item needs a price, and an item
        // from elsewhere must not have one. Levels and models are checked the same way.
        EXPECT_EQ(item.Source == CosmeticSource::Shop, item.Price.Amount > 0) << item.Id;
        EXPECT_EQ(item.Source == CosmeticSource::Level, item.UnlockLevel > 0) << item.Id;
        EXPECT_EQ(item.IsModel(), !item.Model.empty()) << item.Id;
        before = &item;
    }
    EXPECT_EQ(ids.size(), 59u);
    // A slot may be empty exactly when its default id names no item.
    for (const CosmeticSlot slot : CosmeticCatalog::Slots)
        EXPECT_EQ(CosmeticCatalog::CanBeEmpty(slot), !CosmeticCatalog::Find(CosmeticCatalog::DefaultId(slot)));
}

TEST(CosmeticLook, ShowsTheDefaultFaceForUnknownItems) {
    const GameFolder game;
    const CosmeticLook cat = CosmeticLook::None().With(CosmeticSlot::Eyes, "eyes.cat");
    EXPECT_EQ(cat.EyeDesign(), EyeDesign::Cat);
    EXPECT_EQ(cat.MouthDesign(), MouthDesign::Smile);
    EXPECT_EQ(cat.With(CosmeticSlot::Eyes, "eyes.of_a_newer_version").EyeDesign(), EyeDesign::Classic);
    // A slot made from the bare number 7 ends up in Skin.
    EXPECT_EQ(cat.With(static_cast<CosmeticSlot>(7), "skin.cow").Skin, "skin.cow");
    EXPECT_FALSE(cat.SameAs(CosmeticLook::None()));
}

TEST(CosmeticCatalog, SaysWhereAnItemComesFrom) {
    const GameFolder game("key,en\n"
                          "wardrobe.source.starter,Yours\n"
                          "wardrobe.source.shop,Shop\n"
                          "wardrobe.source.level,Level {0}\n");
    const auto source = [](const char* id) { return CosmeticCatalog::SourceText(*CosmeticCatalog::Find(id)); };
    EXPECT_EQ(source("eyes.classic"), "Yours");
    EXPECT_EQ(source("hat.cap"), "Shop");
    // The level at which the item unlocks replaces {0}.
    EXPECT_EQ(source("hat.party"), "Level 2");
}

TEST(CosmeticCatalog, FilesReplaceTheBuiltInTable) {
    const GameFolder game;
    game.Ship(
        "Quorbel/Cosmetics/Items/Cos_hat_fez.json",
        R"({"Id": "hat.fez", "PartPivot": [0, 0.5], "PriceCurrency": 1, "PriceAmount": 5, "ColorA": [0, 0, 0, 0.5]})");
    // One file is enough to hide all built-in items. The assertion stops the test on failure,
    // because the next line dereferences the result of Find.
    ASSERT_EQ(CosmeticCatalog::All().size(), 1u);
    const CosmeticDef& fez = *CosmeticCatalog::Find("hat.fez");
    // The file gives only two numbers for the pivot, so z becomes 0.
    EXPECT_EQ(fez.PartPivot, Vec3(0, 0.5f, 0));
    EXPECT_EQ(fez.Price, Price::Kristal(5));
    EXPECT_EQ(fez.ColorA, Color(0, 0, 0, 0.5f));
}
