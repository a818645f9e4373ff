/*
 * Reads recipes from text, plays them to waves and measures which share of the sound lies in a
 * band of frequencies. Mistakes must be reported with their exact wording.
 */
#include "tools/sound/Recipe.h"

#include "tools/sound/Spectrum.h"

#include <gtest/gtest.h>

TEST(Recipe, PlaysNotesInSequenceAndEachVariantSeparately) {
    const std::vector<Recipe> recipes =
        Recipe::ReadAll("# Two pings.\n"
                        "Ping x2\n"
                        "    kalimba pitch=500,1000|2000 every=0.5s ring=200ms knock=0\n"
                        "    low pitch=6000 # softer\n");
    ASSERT_EQ(recipes.size(), 1u);
    EXPECT_EQ(recipes[0].Variants, 2u);
    const Wave first = recipes[0].Play(0), second = recipes[0].Play(1);
    EXPECT_EQ(first, recipes[0].Play(0)) << "the same on every machine";
    // A comma separates notes in time and a bar separates variants. With a note every 0.5 s, the
    // first quarter second holds only 500 Hz and the part from Rate / 2 on holds 1000 Hz. The
    // second variant is a single note, hence shorter.
    EXPECT_GT(ShareBetween(Wave(first.begin(), first.begin() + Rate / 4), 450, 550), 0.8);
    EXPECT_GT(ShareBetween(Wave(first.begin() + Rate / 2, first.end()), 950, 1050), 0.8);
    EXPECT_GT(ShareBetween(second, 1900, 2100), 0.8);
    EXPECT_LT(second.size(), static_cast<std::size_t>(Rate / 2));
}

TEST(Recipe, ReportsMistakesInTheText) {
    for (const auto& [text, complaint] : {
             std::pair{"    plop pitch=500", "line 1: a layer of no sound"},
             std::pair{"Tap\n    plop pitch=h5", "Tap: \"h5\" is neither a number nor a note"},
             std::pair{"Tap\n    plop pich=500", "Tap: plop knows no \"pich\""},
             std::pair{"Tap\n    harp pitch=c5", "Tap: there is no instrument \"harp\""},
         })
        try {
            // A mistake may surface while reading or while playing, so both happen inside the try.
            Recipe::ReadAll(text).front().Play(0);
            ADD_FAILURE() << text;
        } catch (const std::exception& error) {
            EXPECT_STREQ(error.what(), complaint);
        }
}
