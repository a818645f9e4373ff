#include "engine/app/Display.h"
#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/scene/Scene.h"
#include "game/menu/MainMenu.h"
#include "game/player/MatchRewards.h"
#include "game/player/ModeCatalog.h"
#include "game/player/PlayerLevel.h"
#include "game/screens/reveals/HatchSequence.h"
#include "game/screens/rewards/CurrencyPill.h"
#include "game/screens/rewards/ProfileChip.h"
#include "game/ui/Loc.h"
#include "game/ui/UiButton.h"
#include "game/ui/UiPopup.h"
#include "tests/game/support/RunningGame.h"

#include <gtest/gtest.h>
#include <random>

namespace {
// Somebody who presses whatever there is in the menu, while days pass, rewards arrive and matches begin unasked.
class Walker {
public:
    explicit Walker(unsigned seed) : random(seed) {}

    void Step() {
        switch (Number(12)) {
        case 0:
        case 1:
            return game.Screen.Tap(Anywhere());
        case 2:
            game.Screen.Press(Anywhere());
            game.Screen.Drag(Anywhere(), 1 + Number(4));
            return game.Screen.Lift();
        case 3:
            return game.Screen.Strike(Key::Escape);
        case 4:
            return Number(12) == 0 ? DoSomethingOdd() : game.Screen.Frame(1 + Number(20));
        default:
            return PressAButton();
        }
    }
    // Nobody touches anything until nothing happens any more.
    void Rest() {
        constexpr int LongEnough = 3; // seconds
        for (int quiet = 0, turn = 0; quiet < LongEnough && turn < 120; ++turn) {
            game.Screen.Frame(60);
            const bool isQuiet = menu.IsHome() && !menu.Busy() && !UiPopups::AnyOpen() && !NorbleReveal::Current();
            quiet = isQuiet ? quiet + 1 : 0;
            if (isQuiet) continue;
            UiPopups::CloseAll();
            if (NorbleReveal::Current()) NorbleReveal::Current()->Back();
            game.Director().Matches().ReturnToMenu();
            menu.HandleBack();
        }
    }

    RunningGame game{{}, RunningGame::Beginning::Menu};
    MainMenu& menu = *MainMenu::Instance();

private:
    int Number(int below) { return std::uniform_int_distribution(0, below - 1)(random); }
    Vec2 Anywhere() { return {Number(Display::Width() + 1), Number(Display::Height() + 1)}; }

    void PressAButton() {
        std::vector<UiButton*> buttons;
        for (const auto& root : Scene::Roots()) root->Collect(buttons);
        if (buttons.empty()) return;
        const UiButton& button = *buttons[static_cast<std::size_t>(Number(static_cast<int>(buttons.size())))];
        game.Screen.Tap(button.Root().ScreenRect().Center());
    }

    void DoSomethingOdd() {
        constexpr Int2 Sizes[] = {{1600, 900}, {1280, 590}, {2048, 1536}, {590, 1280}, {1, 1}};
        constexpr std::int64_t Day = 24 * 60 * 60 * 1000;
        constexpr const char* Languages[] = {"en", "tr", "ar", "ja"};
        const auto& modes = ModeCatalog::Modes();
        const Int2 size = Sizes[Number(5)];
        switch (Number(8)) {
        case 0:
            return Display::SetSize(size.x, size.y);
        case 1:
            Loc::SetLanguage(Languages[Number(4)], false);
            return;
        case 2:
            return Clock::FreezeUtc(Clock::UtcMilliseconds() + Day);
        case 3:
            return game.Screen.Frame(1, 2);
        case 4:
            MatchRewards::Grant(1 + Number(8), 8, Number(2) == 0);
            return menu.PlayRewards(MatchRewards::Unshown);
        case 5:
            return game.Director().Matches().StartMatch(modes[static_cast<std::size_t>(Number(9))]);
        case 6:
            return HatchAnEgg();
        default:
            return game.Director().Matches().ReturnToMenu();
        }
    }

    void HatchAnEgg() {
        if (NorbleReveal::Current() || !game.Director().InMenu()) return;
        const EggDef& egg = NorbleClasses::Eggs()[static_cast<std::size_t>(Number(3))];
        const auto again = [&egg] { return NorbleCollection::Hatch(&egg); };
        if (const std::optional<HatchResult> hatched = again()) HatchSequence::Play(*hatched, again);
    }

    std::mt19937 random;
};

class MenuWalk : public testing::TestWithParam<unsigned> {};

TEST_P(MenuWalk, NeverLosesItsWay) {
    const Log::Recorder log;
    Walker walker(GetParam());
    const MainMenu& menu = walker.menu;
    int visits = 0; // of pages
    for (int step = 0; step < 10'000; ++step) {
        walker.Step();
        const std::string state = menu.AuditState();
        ASSERT_FALSE(state.starts_with("BROKEN")) << state << " after step " << step;
        visits += state.starts_with("page:");
    }
    EXPECT_GT(visits, 100);
    EXPECT_EQ(menu.HealCount, 0);
    EXPECT_EQ(log.Count("exception"), 0) << log.All();

    Display::SetSize(1600, 900);
    walker.Rest();
    EXPECT_EQ(menu.AuditState(), "home");
    EXPECT_NEAR(menu.PillOf(Currency::Damla).Shown(), PlayerWallet::Damla(), 0.5f);
    EXPECT_NEAR(menu.PillOf(Currency::Kristal).Shown(), PlayerWallet::Kristal(), 0.5f);
    EXPECT_EQ(menu.Profile().ShownXp(), PlayerLevel::TotalXp());
    ModeCatalog::Select("sumo");
    walker.game.Screen.Tap(menu.Object().FindDeep("Play")->Get<RectTransform>()->ScreenRect().Center());
    EXPECT_EQ(menu.AuditState(), "matchmaking");
}

INSTANTIATE_TEST_SUITE_P(Seeds, MenuWalk, testing::Values(1, 4));
} // namespace
