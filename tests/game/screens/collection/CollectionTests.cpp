/*
 * Plays through the collection page as a player would, by tapping its tiles and buttons, and
 * compares what is visible with the stored collection, look and level. The fixture shows the main
 * menu, and its helpers search the page that is currently open, so Open has to come before them.
 * Copies are given directly to the guest account, and the page is told about the change. A last
 * test checks how percentages are written in several languages and needs no page.
 */
#include "game/menu/MainMenu.h"
#include "game/player/GuestAccount.h"
#include "game/player/PlayerLook.h"
#include "game/player/cosmetics/SkinCatalog.h"
#include "game/player/norbles/NorbleCollection.h"
#include "game/player/progress/PlayerLevel.h"
#include "game/screens/collection/NorblesPage.h"
#include "game/screens/reveals/NorbleReveal.h"
#include "game/ui/Ui.h"
#include "game/ui/UiRoot.h"
#include "game/ui/text/Loc.h"
#include "tests/game/screens/ScreenPlayer.h"

#include <gtest/gtest.h>

namespace {
struct CollectionOnScreen : testing::Test {
    CollectionOnScreen() { menu.Show(true); }

    NorblesPage& Open() {
        NorblesPage& page = *menu.OpenPage<NorblesPage>();
        stage.Run(1);
        return page;
    }
    // For names that must exist, since the result is used without a check. Shows is the one to ask
    // whether something is there.
    SceneObject& Find(const std::string& name) { return *menu.CurrentPage()->Object().FindDeep(name); }
    // Takes a path below the class list, not a bare name, because tiles share names such as New
    // and Merge. A missing object counts as hidden.
    bool Shows(const std::string& path) {
        const SceneObject* found = menu.CurrentPage()->Object().Find("Frame/Panel/Classes/" + path);
        return found && found->IsActive();
    }
    void Tap(const std::string& name) {
        stage.Tap(Find(name));
        stage.Run(0.1f);
    }
    // Replaces the copies of a creature, listed by level from the lowest. Short lists are filled
    // with zeros, so {3} becomes {3, 0, 0, 0, 0}. The call to Changed updates an open page at
    // once, without a frame in between. Seen is left as it was.
    static void Give(std::string_view id, std::vector<int> counts) {
        NorbleEntry& entry = NorbleCollection::GetOrAdd(*GuestAccount::Current(), id);
        entry.Counts = std::move(counts);
        entry.Counts.resize(5);
        NorbleCollection::Changed();
    }

    // Must stay above the menu: members are built in this order, and the menu needs the stage and
    // its player.
    ScreenPlayer stage;
    MainMenu& menu = MainMenu::Create(UiRoot::Host());
};
} // namespace

TEST_F(CollectionOnScreen, MergesThreeCopiesAndPlaysTheResult) {
    Open();
    EXPECT_TRUE(Shows("Details/InUse"));
    EXPECT_TRUE(Shows("Tile_lava/Card/Content/Unknown"));
    Tap("Tile_lava");
    EXPECT_TRUE(Shows("Details/Eggs"));
    EXPECT_FALSE(Shows("Details/Copies"));

    Give("lava", {3});
    EXPECT_FALSE(Shows("Tile_lava/Card/Content/Unknown"));
    EXPECT_TRUE(Shows("Tile_lava/Merge"));
    EXPECT_FALSE(Shows("Details/Variant"));
    Tap("MergeButton");
    ASSERT_TRUE(NorbleReveal::Current());
    // The reveal gets time to play before Back closes it.
    stage.Run(4);
    NorbleReveal::Current()->Back();
    stage.Run(0.5f);
    EXPECT_FALSE(Shows("Tile_lava/Merge"));
    ASSERT_TRUE(Shows("Details/Variant"));
    // The merge also puts the variant on, so the tap below takes it off again.
    EXPECT_TRUE(NorbleCollection::WearsVariant("lava"));
    Tap("Variant");
    EXPECT_FALSE(NorbleCollection::WearsVariant("lava"));
    Tap("Use");
    EXPECT_EQ(PlayerLook::StyleId(), "lava");
    EXPECT_TRUE(Shows("Details/InUse"));
    EXPECT_FALSE(Shows("Details/Use"));
}

TEST_F(CollectionOnScreen, NewCreaturesAreMarkedUntilOpened) {
    Give("ink", {1});
    // Set before the page opens, so that the tile is built with its mark.
    NorbleCollection::Entry("ink")->Seen = false;
    Open();
    EXPECT_TRUE(Shows("Tile_ink/New"));
    Tap("Tile_ink");
    // Opening another creature moves the selection on, so the mark must stay away even when the
    // tile is no longer the chosen one.
    Tap("Tile_jelly");
    EXPECT_FALSE(Shows("Tile_ink/New"));
}

TEST_F(CollectionOnScreen, ColorsComeWithLevels) {
    const ColorDef& last = SkinCatalog::Colors().back();
    // With a color that is open from level 1, the first tap would already choose it and prove
    // nothing about locking.
    ASSERT_GT(last.UnlockLevel, 1);
    Open().ShowColors();
    stage.Run(1);
    const std::string before = PlayerLook::ColorId(), tile = "Color_" + last.Id;
    Tap(tile);
    EXPECT_EQ(PlayerLook::ColorId(), before);
    PlayerLevel::AddXp(PlayerLevel::MaxXp);
    stage.Run(0.5f);
    Tap(tile);
    EXPECT_EQ(PlayerLook::ColorId(), last.Id);
}

TEST(Percents, AreWrittenAsInTheirLanguage) {
    const ScreenPlayer stage;
    // Small shares keep one decimal if they need it, larger ones are rounded: 0.015 gives 1.5%,
    // but 0.1234 gives 12%. German and Turkish use a comma, and Turkish puts the sign in front.
    constexpr struct {
        const char* Language;
        float Share;
        const char* Text;
    } cases[] = {{"en", 0.06f, "6%"},    {"en", 0.015f, "1.5%"}, {"en", 0.25f, "25%"},  {"en", 0.1234f, "12%"},
                 {"de", 0.015f, "1,5%"}, {"tr", 0.06f, "%6"},    {"tr", 0.045f, "%4,5"}};
    for (const auto& [language, share, text] : cases) {
        Loc::SetLanguage(language, false);
        EXPECT_EQ(NorblesPage::FormatPercent(share), text) << language;
    }
}
