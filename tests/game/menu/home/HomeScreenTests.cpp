/*
 * Drives the home screen as a player would, by tapping named objects and letting time pass. The
 * tests cover the way to a mode page and back, the start of solo and matched games, dragging the
 * row of modes, and loading pictures ahead of time. A second fixture runs once per language and
 * searches the main screens for layout faults at three sizes. Modes, wallet and account are shared
 * by the whole game, so tests set the ones they depend on before using the menu.
 */
#include "engine/app/Display.h"
#include "engine/base/Log.h"
#include "engine/render/ImageFile.h"
#include "engine/store/Resources.h"
#include "game/menu/MainMenu.h"
#include "game/menu/ModeSelectPage.h"
#include "game/player/GuestAccount.h"
#include "game/player/ModeCatalog.h"
#include "game/player/PlayerNames.h"
#include "game/player/PlayerWallet.h"
#include "game/rooms/CustomRoomPage.h"
#include "game/screens/collection/NorblesPage.h"
#include "game/screens/events/EventsPage.h"
#include "game/screens/progress/ProgressionPage.h"
#include "game/screens/shop/ShopPage.h"
#include "game/screens/wardrobe/WardrobePage.h"
#include "game/ui/UiButton.h"
#include "game/ui/UiRoot.h"
#include "tests/game/support/LayoutCheck.h"
#include "tests/game/support/UiStage.h"
#include "tests/support/TemporaryFolder.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

namespace {
// The account is created before the menu, so the menu is built with a player present. The folder
// is declared before the stage and therefore outlives it.
struct HomeScreenTest : testing::Test {
    explicit HomeScreenTest(std::string_view language = "en") : stage({1600, 900}, language) {
        GuestAccount::Create("Wobbles");
        menu = &MainMenu::Create(UiRoot::Host());
        menu->Show(true);
        stage.Run(0.5f);
    }
    // Waits half a second after the tap, so that callers find the result of the tap and not the
    // start of a transition. The object must exist.
    void Tap(std::string_view name) {
        stage.Tap(*menu->Object().FindDeep(name));
        stage.Run(0.5f);
    }

    TemporaryFolder folder;
    UiStage stage;
    MainMenu* menu = nullptr;
};

TEST_F(HomeScreenTest, SlidesAwayForAPageExceptForTheCounters) {
    // An object counts as seen when it is active and its rectangle overlaps the screen. The limits
    // 900 and 1600 must match the size given to the stage.
    const auto seen = [&](const char* name) {
        const SceneObject* object = menu->Object().FindDeep(name);
        const Rect area = object->Get<RectTransform>()->ScreenRect();
        return object->IsActive() && area.Y < 900 && area.YMax() > 0 && area.XMax() > 0 && area.X < 1600;
    };
    Tap("Mode");
    stage.Run(1);
    for (const char* gone : {"Profile", "Season", "LeftColumn", "RightColumn", "Chests", "EventBlock", "PlayArea"})
        EXPECT_FALSE(seen(gone)) << gone;
    EXPECT_TRUE(seen("TopRight"));
    menu->ClosePage();
    stage.Run(1);
    EXPECT_TRUE(seen("PlayArea"));
}

TEST_F(HomeScreenTest, StartsSoloModesAtOnceAndOthersAfterMatchmaking) {
    const ModeDef* played = nullptr;
    menu->PlayRequested = [&](const ModeDef& mode) { played = &mode; };
    ModeCatalog::Select("playground");
    Tap("Play");
    EXPECT_EQ(played, ModeCatalog::Find("playground"));
    EXPECT_TRUE(menu->IsHome());

    // Cleared so that the checks below can't pass on the mode from the first half.
    played = nullptr;
    ModeCatalog::Select("race");
    Tap("Play");
    EXPECT_EQ(menu->AuditState(), "matchmaking");
    // While players are being sought, the menu refuses to open a page and returns null.
    EXPECT_FALSE(menu->OpenPage<ModeSelectPage>());
    Tap("Cancel");
    EXPECT_TRUE(menu->IsHome());
    // Ten seconds are enough for matchmaking to start the game, as the end of this test shows.
    // Nothing happening here proves that Cancel stopped it for good.
    stage.Run(10);
    EXPECT_FALSE(played);
    Tap("Play");
    stage.Run(10);
    EXPECT_EQ(played, ModeCatalog::Find("race"));
}

TEST_F(HomeScreenTest, ClosesTheModePageAfterTheFirstChoice) {
    Tap("Mode");
    SceneObject& page = menu->CurrentPage()->Object();
    // Uses stage.Tap directly, without the half second that the fixture's Tap adds, so the second
    // choice comes before the page has closed.
    stage.Tap(*page.FindDeep("Mode_drops")->FindDeep("Action"));
    stage.Tap(*page.FindDeep("Mode_race")->FindDeep("Action"));
    EXPECT_EQ(ModeCatalog::Selected().Id, "drops") << "the first counts";
    stage.Run(0.5f);
    EXPECT_TRUE(menu->IsHome());
}

// Touching the row stops its automatic scrolling.
TEST_F(HomeScreenTest, LetsTheRowOfModesBeDragged) {
    Tap("Mode");
    auto& page = static_cast<ModeSelectPage&>(*menu->CurrentPage());
    const RectTransform& last = *page.Object().FindDeep("Mode_tournament")->Get<RectTransform>();
    page.ScrollTo(8);
    stage.Run(2);
    // Shows first that the row can scroll far enough to bring the last mode fully onto the screen.
    EXPECT_LT(last.ScreenRect().XMax(), 1600);
    page.ScrollTo(0);
    // Just 0.05 seconds pass, so the row is still on its way back when the finger comes down. If
    // the scrolling went on, the position would move by more than the 2 pixels allowed below.
    stage.Run(0.05f);
    stage.UiStage::Press(Vec2(800, 400));
    stage.Drag({700, 400}, 6);
    const float held = last.ScreenRect().X;
    stage.Run(0.5f);
    EXPECT_NEAR(last.ScreenRect().X, held, 2);
    stage.Lift();
}

// Pictures are read while the home screen is open. Otherwise pages would open with a delay.
TEST_F(HomeScreenTest, LoadsThePicturesOfAllPagesInAdvance) {
    // Waiting for the reading thread in each frame makes the result independent of the disk's
    // speed. The frames between let the menu ask for the next pictures.
    for (int frame = 0; frame < 300; ++frame) {
        ImageFile::FinishSaving(); // waits for the thread that reads and writes pictures
        stage.Frame(1);
    }
    const TemporaryFolder empty;
    // From here on no picture can be read from the game's folder, so a page that still needs one
    // leaves a message in the log.
    Resources::SetFolder(empty.Path());
    const Log::Recorder log;
    menu->OpenPage<ModeSelectPage>();
    stage.Frame(1);
    menu->OpenPage<ProgressionPage>();
    stage.Frame(1);
    menu->OpenPage<NorblesPage>();
    stage.Frame(1);
    menu->OpenPage<ShopPage>();
    stage.Frame(1);
    menu->OpenPage<WardrobePage>();
    stage.Frame(1);
    menu->OpenPage<EventsPage>();
    stage.Frame(1);
    menu->OpenPage<CustomRoomPage>();
    stage.Frame(1);
    // The check rests on the exact wording: if the message were changed, it would find nothing and
    // pass.
    EXPECT_EQ(log.Count(" yok: "), 0) << log.All();
}

class HomeLayout : public testing::TestWithParam<const char*> {};

// Everything must fit with many possessions and a long name, on phones and tablets.
TEST_P(HomeLayout, HasRoomForEverything) {
    const TemporaryFolder folder;
    UiStage stage({1600, 900}, GetParam());
    constexpr std::string_view LongName = "Wobbling Marmelade";
    // Keeps the name at the longest length allowed. If the limit changes, the build stops here
    // until the name is adapted.
    static_assert(LongName.size() == PlayerNames::MaxLength);
    GuestAccount::Create(LongName);
    // The highest balances give the counters their longest numbers.
    PlayerWallet::Set(Currency::Damla, PlayerWallet::MaxBalance);
    PlayerWallet::Set(Currency::Kristal, PlayerWallet::MaxBalance);
    MainMenu& menu = MainMenu::Create(UiRoot::Host());
    menu.Show(true);
    // The size changes while the screen is open, so its layout must also adapt afterwards. A call
    // takes 3 * 1.5 = 4.5 seconds, and the screen under test must stay up for that long.
    const auto check = [&](const char* place) {
        for (const Int2 size : {Int2(1600, 900), Int2(1280, 590), Int2(2048, 1536)}) {
            Display::SetSize(size.x, size.y);
            stage.Run(1.5f);
            ExpectNoFindings(fmt::format("{} {}", place, size.x));
        }
    };
    check("home");
    menu.OpenPage<ModeSelectPage>();
    check("modes");
    menu.ClosePage();
    menu.PressPlay();
    stage.Run(3);
    check("seats");
}

INSTANTIATE_TEST_SUITE_P(In, HomeLayout, testing::ValuesIn(Languages), NameOfLanguage);
} // namespace
