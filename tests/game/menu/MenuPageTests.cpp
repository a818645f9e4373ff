/*
 * Checks how the main menu opens, stacks, closes and places its pages. Two plain page types and
 * one that sits at the right without dimming the scene are opened through the menu, as real pages
 * would be. The fixture shows the home screen first, and the tests then let the stage run before
 * they tap or measure. What is open is read back from the menu, not from the pages.
 */
#include "engine/app/Display.h"
#include "engine/ui/Canvas.h"
#include "game/menu/MainMenu.h"
#include "game/menu/SceneTouchCatcher.h"
#include "game/ui/Ui.h"
#include "game/ui/UiButton.h"
#include "game/ui/UiRoot.h"
#include "tests/game/support/UiStage.h"

#include <gtest/gtest.h>

namespace {
class TestPage : public MenuPage {
public:
    int Closings = 0;
    bool HasInnerPanel = false;

    std::string_view TitleKey() const override { return "gallery.title"; }
    // True means that the page has nothing left to close itself, so the menu may close it. With an
    // inner panel open, the exchange clears the flag and returns false, and the next call returns
    // true.
    bool HandleBack() override { return !std::exchange(HasInnerPanel, false); }

private:
    void Build(RectTransform& frame, Vec2 size) override { Ui::CreateRect("Content", frame, {.Size = size}); }
    void OnClosing() override { ++Closings; }
};

class Shop final : public TestPage {
public:
    static constexpr std::string_view PageName = "Shop";
};
class Events final : public TestPage {
public:
    static constexpr std::string_view PageName = "Events";
};
class Wardrobe final : public TestPage { // leaves the creature beside it visible
public:
    static constexpr std::string_view PageName = "Wardrobe";
    float DimAlpha() const override { return 0; }
    bool AlignRight() const override { return true; }
    Vec2 DesignSize() const override { return {900, 740}; }
};

struct MenuPageTest : testing::Test {
    UiStage stage;
    MainMenu& menu = MainMenu::Create(UiRoot::Host());

    MenuPageTest() { menu.Show(true); }

    std::string_view Shown() const { return menu.CurrentPage() ? menu.CurrentPage()->Kind().Name : "home"; }
    // Needs an open page, since CurrentPage() is null on the home screen.
    void TapBack() { stage.Tap(menu.CurrentPage()->Root().Object().Find("Header/Back")->Get<UiButton>()->Object()); }
};
} // namespace

TEST_F(MenuPageTest, BackLeadsThroughEarlierPages) {
    MenuPage* shop = menu.OpenPage<Shop>();
    EXPECT_EQ(menu.OpenPage<Shop>(), shop);
    menu.OpenPage<Events>();
    stage.Run(0.5f);
    TapBack();
    EXPECT_EQ(Shown(), "Shop");
    // The depth counts the earlier pages below the current one. With Shop showing and nothing
    // under it, it is 0.
    EXPECT_EQ(menu.PageDepth(), 0);
    stage.Run(0.5f);
    TapBack();
    EXPECT_EQ(Shown(), "home");
    EXPECT_FALSE(menu.HandleBack());
}

// Otherwise the back button could lead around in circles.
TEST_F(MenuPageTest, ReopeningAnEarlierPageForgetsLaterOnes) {
    menu.OpenPage<Events>();
    menu.OpenPage<Wardrobe>();
    menu.OpenPage<Shop>();
    menu.OpenPage<Events>();
    EXPECT_EQ(menu.PageDepth(), 0);
    menu.ClosePage();
    EXPECT_EQ(Shown(), "home");
}

TEST_F(MenuPageTest, StaysOpenWhenBackClosesAnInnerPanel) {
    Shop* shop = menu.OpenPage<Shop>();
    shop->HasInnerPanel = true;
    EXPECT_TRUE(menu.HandleBack());
    EXPECT_EQ(menu.CurrentPage(), shop);
    EXPECT_TRUE(menu.HandleBack());
    EXPECT_EQ(Shown(), "home");
}

TEST_F(MenuPageTest, ClosesOnceAndReportsTheEnd) {
    const Ref<Shop> shop = *menu.OpenPage<Shop>();
    int told = 0;
    // The page leaves the menu at once but lives on for a while, and the callback waits for its
    // end. The second Close is ignored together with its callback: told ends as 1, where running
    // both would give 11.
    shop->Close([&] { ++told; });
    shop->Close([&] { told += 10; });
    EXPECT_EQ(Shown(), "home") << "others may open at once";
    EXPECT_EQ(shop->Closings, 1);
    EXPECT_EQ(told, 0);
    stage.Run(0.3f);
    EXPECT_FALSE(shop);
    EXPECT_EQ(told, 1);
}

TEST_F(MenuPageTest, FitsEveryScreen) {
    for (const Int2 pixels : {Int2(1600, 900), Int2(1280, 590), Int2(2048, 1536), Int2(700, 900)}) {
        Display::SetSize(pixels.x, pixels.y);
        for (const bool aside : {false, true}) {
            MenuPage& page = aside ? static_cast<MenuPage&>(*menu.OpenPage<Wardrobe>()) : *menu.OpenPage<Shop>();
            stage.Run(1);
            const Rect frame = page.Frame().ScreenRect(),
                       header = page.Root().Object().Find("Header")->Get<RectTransform>()->ScreenRect();
            EXPECT_GE(frame.X, 0);
            EXPECT_GE(frame.Y, 0);
            // Screen y grows upwards, so the header's lower edge is the limit for the frame's top.
            // One pixel is allowed for rounding.
            EXPECT_LE(frame.YMax(), header.Y + 1);
            EXPECT_LE(frame.XMax(), pixels.x);
            // The gap at the right must stay below 3 % of the width, which is 48 pixels on a
            // screen 1600 wide.
            if (aside) EXPECT_LT(static_cast<float>(pixels.x) - frame.XMax(), 0.03f * static_cast<float>(pixels.x));
        }
    }
}

TEST_F(MenuPageTest, LetsTouchesThroughWhereItDoesNotDim) {
    int taps = 0;
    menu.Object().FindDeep("SceneTouch")->Get<SceneTouchCatcher>()->Tapped = [&](Vec2) { ++taps; };
    // The same spot is tapped for both pages. Wardrobe has a dim alpha of 0 and lets the tap reach
    // the scene; Shop keeps it, so the count stays at 1.
    const auto tapTheIsland = [&] {
        stage.Run(0.5f);
        stage.UiStage::Tap(Vec2(300, 450));
    };
    menu.OpenPage<Wardrobe>();
    tapTheIsland();
    EXPECT_EQ(taps, 1);
    menu.OpenPage<Shop>();
    tapTheIsland();
    EXPECT_EQ(taps, 1);
}
