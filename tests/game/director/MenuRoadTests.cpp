#include "engine/scene/Scene.h"
#include "engine/ui/RectTransform.h"
#include "game/menu/MainMenu.h"
#include "game/player/ModeCatalog.h"
#include "game/ui/UiPopup.h"
#include "tests/game/support/RunningGame.h"

#include <gtest/gtest.h>

namespace {
// The whole game from its home screen, in the hands of somebody who taps what he sees.
struct MenuRoad : testing::Test {
    RunningGame game{{}, RunningGame::Beginning::Menu};
    MainMenu& menu = *MainMenu::Instance();

    using Flow = GameBootstrap::Flow;
    bool Reaches(Flow flow) const { return game.Director().CurrentFlow() == flow; }
    template <class Condition> bool Wait(Condition met, float most = 15) {
        for (float passed = 0; !met() && passed < most; passed += TouchScreen::FrameTime) game.Screen.Frame();
        return met();
    }
    void Tap(SceneObject& within, std::string_view name) {
        SceneObject* object = within.FindDeep(name);
        ASSERT_TRUE(object) << name;
        game.Screen.Tap(object->Get<RectTransform>()->ScreenRect().Center());
        game.Screen.Frame(40);
    }
    void LeaveThroughPause() {
        game.Screen.Strike(Key::Escape);
        game.Screen.Frame(40);
        Tap(UiPopups::Top()->Object(), "Home");
        if (UiPopups::AnyOpen()) Tap(UiPopups::Top()->Object(), "Button1"); // there was something to win
    }
};

TEST_F(MenuRoad, LeadsIntoAMatchAndBack) {
    for (int trip = 0; trip < 2; ++trip) {
        EXPECT_EQ(menu.AuditState(), "home");
        Tap(menu.Object(), "Play");
        EXPECT_EQ(menu.AuditState(), "matchmaking");
        ASSERT_TRUE(Wait([&] { return Reaches(Flow::Match); }));
        EXPECT_EQ(menu.AuditState(), "hidden");
        EXPECT_EQ(game.Director().Matches().Current()->Norbles.size(), 8u);
        game.Screen.Frame(60);
        LeaveThroughPause();
        ASSERT_TRUE(Wait([&] { return Reaches(Flow::Menu); }));
        EXPECT_FALSE(game.Director().Matches().Current());
        game.Screen.Frame(60);
    }
}

TEST_F(MenuRoad, AsksBeforeTheBackKeyEndsTheGame) {
    Tap(menu.Object(), "Play");
    game.Screen.Strike(Key::Escape);
    EXPECT_EQ(menu.AuditState(), "home") << "back from the seats";
    game.Screen.Frame(40);
    game.Screen.Strike(Key::Escape);
    ASSERT_TRUE(UiPopups::AnyOpen());
    game.Screen.Strike(Key::Escape);
    game.Screen.Frame(40);
    EXPECT_FALSE(UiPopups::AnyOpen());
}
} // namespace
