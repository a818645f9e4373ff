/*
 * Plays egg hatching, merging and level-ups, opens the collection, and saves pictures of them at
 * two screen sizes. A strip shows several moments of one animation on a single sheet, and the
 * tests also check that the animation reaches its result. The audit at the end needs no pictures:
 * it measures texts in each language, first for a new player, then for one who owns each creature.
 * Give writes to the current account without telling an open page, so it has to come before the
 * page or the merge is created. A reveal is closed before the next one starts.
 */
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "game/menu/MainMenu.h"
#include "game/player/GuestAccount.h"
#include "game/player/PlayerLook.h"
#include "game/player/PlayerWallet.h"
#include "game/player/cosmetics/SkinCatalog.h"
#include "game/player/progress/PlayerLevel.h"
#include "game/screens/collection/NorblesPage.h"
#include "game/screens/progress/LevelUpPopup.h"
#include "game/screens/reveals/HatchSequence.h"
#include "game/screens/reveals/MergeSequence.h"
#include "game/ui/UiPopup.h"
#include "game/ui/UiRoot.h"
#include "tests/game/screens/ScreenPlayer.h"
#include "tests/game/support/LayoutCheck.h"
#include "tests/game/support/ScreenPictures.h"

#include <cstdlib>
#include <fmt/format.h>

// Eggs, merges and the collection. Pictures are saved for a check by eye when QUORBEL_PICTURES names a folder.
namespace {
// Copies are listed from the lowest level up: {2, 1} means two at the first level, one at the
// second and none above. Lists are filled with zeros or cut to the highest level. The creature
// counts as seen afterwards.
void Give(std::string_view id, std::vector<int> copiesByLevel) {
    NorbleEntry& entry = NorbleCollection::GetOrAdd(*GuestAccount::Current(), id);
    entry.Counts = std::move(copiesByLevel);
    entry.Counts.resize(static_cast<std::size_t>(NorbleClasses::MaxLevel()));
    entry.Seen = true;
}

void CollectForAWhile() {
    PlayerWallet::Set(Currency::Damla, 12'480);
    PlayerWallet::Set(Currency::Kristal, 420);
    Give("jelly", {2, 2, 0, 1});
    Give("chrome", {2, 1});
    Give("pearl", {1, 3, 1});
    Give("water", {0, 0, 0, 0, 1});
    Give("ink", {1});
    Give("lava", {1, 0, 1});
    // Must come after Give, which marks the creature as seen. It leaves one new creature in the
    // collection.
    NorbleCollection::Entry("ink")->Seen = false;
}

// The name chest stands for the daily chest, which also brings 65 Damla. The first copy makes the
// creature new; a higher count makes it a repeat.
HatchResult Egg(std::string_view egg, std::string_view creature, int copies) {
    return {.Egg = egg == "chest" ? NorbleClasses::DailyChest() : NorbleClasses::FindEgg(egg),
            .Class = NorbleClasses::Find(creature),
            .IsNew = copies == 1,
            .Copies = copies,
            .Level = 1,
            .Damla = egg == "chest" ? 65 : 0};
}

// The base and the stage both take their size from the parameter, so this fixture works only with
// TEST_P.
struct RevealPictures : ScreenPictures, testing::WithParamInterface<Int2> {
    RevealPictures() : ScreenPictures(GetParam()), stage(GetParam()) {
        ShowSky();
        CollectForAWhile();
    }

    // Adds the screen height to the name, as in colors_900 and colors_590, so that the two sizes
    // do not overwrite each other.
    static void Save(std::string_view name, const Picture& picture) {
        ScreenPictures::Save(fmt::format("{}_{}", name, GetParam().y), picture);
    }
    // Takes pictures at these times and saves them as one, four in a row at half size.
    void SaveStrip(std::string_view name, const std::vector<float>& moments) {
        // Without a folder only the time passes, up to the last moment, so the checks that follow
        // meet the same state either way.
        if (!std::getenv("QUORBEL_PICTURES")) return stage.Run(moments.back());
        constexpr int Across = 4;
        const int width = GetParam().x / 2, height = GetParam().y / 2;
        // Rounds up: 8 moments need (8 + 3) / 4 = 2 rows, and so do 5.
        const int rows = (static_cast<int>(moments.size()) + Across - 1) / Across;
        Picture sheet{Across * width, rows * height, {}};
        sheet.Pixels.resize(static_cast<std::size_t>(sheet.Width) * static_cast<std::size_t>(sheet.Height));
        float now = 0;
        for (int index = 0; index < std::ssize(moments); ++index) {
            const float moment = moments[static_cast<std::size_t>(index)];
            // Moments count from the start of the animation and must rise. Only the difference is
            // run: 0.35 and then 1.15 seconds to reach 1.5.
            stage.Run(moment - now);
            now = moment;
            const Picture picture = Photograph();
            // Rows are counted from the bottom of the picture, so the first ones go to the top. Of
            // 8 moments, index 0 starts one height up, and index 5 is second from the left in the
            // bottom row.
            const int left = index % Across * width, bottom = (rows - 1 - index / Across) * height;
            // Halves the size by taking every second pixel of every second line, without blending.
            for (int y = 0; y < height; ++y)
                for (int x = 0; x < width; ++x)
                    sheet.Pixels[static_cast<std::size_t>((bottom + y) * sheet.Width + left + x)] =
                        picture.At(2 * x, 2 * y);
        }
        Save(name, sheet);
    }

    ScreenPlayer stage;
};
} // namespace

TEST_P(RevealPictures, Hatch) {
    const std::vector<float> moments{0.35f, 1.5f, 2.6f, 3.7f, 4.02f, 4.25f, 5.0f, 6.2f};
    // The first pair is written out so that the type of the list can be deduced from it; the
    // others follow that type.
    for (const auto& [name, result] : {std::pair("hatch_copy", Egg("common", "jelly", 2)),
                                       {"hatch_common", Egg("common", "chrome", 1)},
                                       {"hatch_rare", Egg("rare", "water", 1)},
                                       {"hatch_epic", Egg("rare", "lava", 1)},
                                       {"hatch_legend", Egg("legend", "gold", 1)},
                                       {"hatch_chest", Egg("chest", "pearl", 1)}}) {
        HatchSequence::Play(result, [] { return std::nullopt; });
        SaveStrip(name, moments);
        // The strip ends at 6.2 seconds, so the result is photographed after 8.2, when it has had
        // time to settle.
        stage.Run(2);
        Save(fmt::format("{}_result", name), Photograph());
        EXPECT_TRUE(NorbleReveal::Current()->ShowingResult());
        NorbleReveal::CloseImmediate();
    }
}

TEST_P(RevealPictures, Merge) {
    const std::vector<float> moments{0.5f, 1.2f, 1.9f, 2.3f, 2.42f, 2.6f, 3.0f, 4.2f};
    for (const char* creature : {"pearl", "jelly"}) {
        // Pearl already has three copies at its second level and merges there. Jelly has at most
        // two at any level, so it is given three at the first.
        if (!NorbleCollection::CanMerge(creature)) Give(creature, {3, 0, 0, 0});
        ASSERT_TRUE(MergeSequence::Play(*NorbleClasses::Find(creature)));
        SaveStrip(fmt::format("merge_{}", creature), moments);
        EXPECT_TRUE(NorbleReveal::Current()->ShowingResult());
        NorbleReveal::CloseImmediate();
    }
}

TEST_P(RevealPictures, LevelUp) {
    LevelUpPopup::Open({.Level = 12,
                        .Damla = 250,
                        .Kristal = 10,
                        .Colors = {SkinCatalog::FindColor("pink")},
                        .Cosmetics = {CosmeticCatalog::Find("hat.wizard")}});
    // The moments lie close together at the start, where the popup changes fastest, and the popup
    // must still be open after 4 seconds.
    SaveStrip("levelup", {0.05f, 0.15f, 0.3f, 0.5f, 0.8f, 1.2f, 2, 4});
    EXPECT_TRUE(UiPopups::Top());
}

TEST_P(RevealPictures, Collection) {
    MainMenu& menu = MainMenu::Create(UiRoot::Host());
    menu.Show(true);
    NorblesPage& page = *menu.OpenPage<NorblesPage>();
    page.ShowClass("lava");
    stage.Run(1.5f);
    Save("collection", Photograph());
    // This creature was never given to the player, so the page shows it as unknown.
    page.ShowClass("galaxy");
    stage.Run(1.5f);
    Save("collection_unknown", Photograph());
    page.ShowColors();
    stage.Run(1.5f);
    Save("colors", Photograph());
}

INSTANTIATE_TEST_SUITE_P(Screens, RevealPictures, testing::Values(Int2(1600, 900), Int2(1280, 590)));

namespace {
// Finds layout faults and then texts that were shrunk too far to fit. Labels are gathered from
// each canvas, so popups and reveals count as well as pages. Empty labels are skipped, since their
// size tells nothing.
void ExpectReadable(std::string_view place) {
    ExpectNoFindings(place);
    std::vector<Label*> labels;
    for (const Canvas* canvas : Canvas::All()) canvas->Object().Collect(labels);
    constexpr float Smallest = 12; // smallest readable font size, in layout units
    for (const Label* label : labels)
        if (!label->Text().empty() && label->ShownSize() < Smallest)
            ADD_FAILURE() << place << " \"" << label->Text() << "\" shrinks to " << label->ShownSize();
}

// A card draws its chips over the creature's name, so they would hide the dots below Arabic letters. Letters and
// chips may touch, but only overlap by less than a pixel.
void ExpectNameAboveChips(SceneObject& card, std::string_view place) {
    const Label& name = *card.FindDeep("Name")->Get<Label>();
    const float chips = card.FindDeep("Rarity")->Get<RectTransform>()->ScreenRect().YMax();
    // Compares the lower edge of the drawn letters, not of the label's box, with the upper edge of
    // the chips, both in screen pixels. With chips up to 300, letters that reach down to 299.5
    // pass and those at 298 fail.
    EXPECT_GE(name.Rect().ScreenRect(name.InkBounds()).Y, chips - 1) << place << " \"" << name.Text() << '"';
}

void CheckPage(ScreenPlayer& stage, const std::string& place) {
    MainMenu& menu = MainMenu::Create(UiRoot::Host());
    menu.Show(true);
    NorblesPage& page = *menu.OpenPage<NorblesPage>();
    stage.Run(1.5f);
    for (const NorbleClassDef& def : NorbleClasses::All()) {
        page.ShowClass(def.Id);
        stage.Run(0.5f);
        ExpectReadable(place + def.Id);
        ExpectNameAboveChips(*page.Object().FindDeep("Details"), place + def.Id);
    }
    page.ShowColors();
    stage.Run(1);
    ExpectReadable(place + "colors");
    // The audit calls this twice on one stage. The old menu has to be gone by then, or its labels
    // would be checked again along with the new ones.
    menu.Object().Destroy();
    stage.Frame();
}
} // namespace

// Texts must fit in every language, for new players and for those who own everything.
TEST(CollectionAudit, FindsNoLayoutFaultsInAnyLanguage) {
    for (const Int2 screen : {Int2(1600, 900), Int2(1280, 590), Int2(2048, 1536)})
        for (const std::string language : Languages) {
            ScreenPlayer stage(screen, language);
            // The new player is checked first, since the gifts below change the same account.
            CheckPage(stage, language + " new ");
            const std::vector<NorbleClassDef>& classes = NorbleClasses::All();
            for (std::size_t index = 0; index < classes.size(); ++index)
                Give(classes[index].Id, {1, index % 2 ? 3 : 1, 0, 0, 1});
            PlayerLevel::AddXp(PlayerLevel::MaxXp);
            CheckPage(stage, language + " old ");
            for (const NorbleClassDef& def : classes) {
                for (const int copies : {1, 2, 3}) {
                    HatchResult result = Egg("legend", def.Id, copies);
                    // A legend egg brings no money from Egg, so an amount is set here to have its
                    // text checked too.
                    result.Damla = 80;
                    NorbleReveal& reveal = HatchSequence::Play(result, [] { return std::nullopt; });
                    stage.Run(1);
                    // Going back three times skips ahead through the hatching, so that the result
                    // is reached without the full wait.
                    for (int step = 0; step < 3; ++step) reveal.Back();
                    stage.Run(2.5f);
                    ExpectReadable(language + " egg " + def.Id);
                    ExpectNameAboveChips(*reveal.Object().FindDeep("Result"), language + " egg " + def.Id);
                    NorbleReveal::CloseImmediate();
                    if (def.Id != "gold") break; // the texts about copies are the same for all creatures
                }
            }
            // Puts three copies at one level and none elsewhere, so the merge has just that level
            // to use: level 1 gives {3}, level 2 gives {0, 3}. The highest level is left out, as
            // there is nothing above it to merge into.
            for (int level = 1; level < NorbleClasses::MaxLevel(); ++level) {
                std::vector<int> counts(static_cast<std::size_t>(level), 0);
                counts.back() = 3;
                Give("gold", counts);
                MergeSequence::Play(*NorbleClasses::Find("gold"));
                stage.Run(4);
                ExpectReadable(language + " merge");
                NorbleReveal::CloseImmediate();
            }
        }
}
