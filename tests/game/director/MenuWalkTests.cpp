/*
 * Walks through the menu at random for 10,000 steps per seed, with taps, drags, keys and sudden
 * changes such as a new screen size or a starting match. The walker owns the game and the random
 * numbers, and it listens to the wallet, so that a payment fails the test unless its price was on
 * view. After each step the test looks at the menu's own state and at recorded failures. Then the
 * walker rests until the menu is home again, and the counters and pages are checked. A separate
 * test starts a match in the middle of a row of season rewards.
 */
#include "engine/app/Display.h"
#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Label.h"
#include "game/menu/MainMenu.h"
#include "game/player/GuestAccount.h"
#include "game/player/ModeCatalog.h"
#include "game/player/PlayerWallet.h"
#include "game/player/progress/MatchRewards.h"
#include "game/player/progress/PlayerLevel.h"
#include "game/player/progress/PlayerStats.h"
#include "game/player/progress/SeasonPass.h"
#include "game/screens/progress/ProgressionPage.h"
#include "game/screens/progress/SeasonTrackView.h"
#include "game/screens/reveals/HatchSequence.h"
#include "game/screens/rewards/CurrencyPill.h"
#include "game/screens/rewards/ProfileChip.h"
#include "game/ui/UiButton.h"
#include "game/ui/UiPopup.h"
#include "game/ui/text/Loc.h"
#include "tests/game/support/RunningGame.h"

#include <algorithm>
#include <gtest/gtest.h>
#include <random>

namespace {
// A player who presses every button of the menu, while days pass, rewards arrive and matches start by themselves.
class Walker {
public:
    explicit Walker(unsigned seed) : random(seed) {
        // Watches the wallet instead of the buttons, so a payment is noticed whichever way led to
        // it. A fall from 900 to 650 is checked as a price of 250. Losses that the test causes
        // itself are left out.
        PlayerWallet::Changed.Add([this](Currency, int before, int after) {
            if (!isMeddling && after < before) ExpectSaid(before - after);
        });
    }

    void Step() {
        // Cases 5 to 11 press a button, which makes 7 of 12 steps. Something odd happens in one of
        // 12 times 12 steps, about 70 times in 10,000.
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
    // Waits without any input until nothing happens any more.
    void Rest() {
        // One turn runs 60 frames. Three quiet turns in a row are needed, and any disturbance
        // starts the count again. After 120 turns this gives up without a failure, so callers must
        // check for the home screen themselves.
        constexpr int LongEnough = 3; // seconds
        for (int quiet = 0, turn = 0; quiet < LongEnough && turn < 120; ++turn) {
            game.Screen.Frame(60);
            const bool isQuiet = menu.IsHome() && !menu.Busy() && !UiPopups::AnyOpen() && !NorbleReveal::Current();
            quiet = isQuiet ? quiet + 1 : 0;
            if (isQuiet) continue;
            // Clears whatever can keep the menu from being home: popups, a reveal, a match and a
            // page. Going back happens once per turn, so deeper places take several turns.
            UiPopups::CloseAll();
            if (NorbleReveal::Current()) NorbleReveal::Current()->Back();
            game.Director().Matches().ReturnToMenu();
            menu.HandleBack();
        }
    }

    // Only one reveal of a new creature may be open at a time, and none during a match.
    void ExpectOneRevealAtMost() const {
        if (!NorbleReveal::Current()) return;
        std::vector<NorbleReveal*> reveals;
        // Searches the whole scene, because Current() gives only one reveal and would hide a
        // second one.
        for (const auto& root : Scene::Roots()) root->Collect(reveals);
        EXPECT_EQ(reveals.size(), 1u);
        EXPECT_NE(game.Director().CurrentFlow(), GameBootstrap::Flow::Match);
    }
    // Every button of the home screen must open a page that can be closed again.
    void VisitPages() {
        for (const char* place : {"Events", "Quests", "Shop", "Norbles", "Wardrobe", "Season"}) {
            Tap(*menu.Object().FindDeep(place));
            EXPECT_EQ(menu.State(), MainMenu::MenuState::Page) << place;
            // The expectation above does not stop the test, so a page that failed to open is
            // skipped here instead of being used as a null pointer.
            if (!menu.CurrentPage()) continue;
            Tap(*menu.CurrentPage()->Object().Find("Header/Back"));
            EXPECT_TRUE(menu.IsHome()) << place;
        }
    }

    RunningGame game{{}, RunningGame::Beginning::Menu};
    MainMenu& menu = *MainMenu::Instance();
    int Paid = 0; // number of purchases

private:
    void Tap(const SceneObject& object) {
        game.Screen.Tap(object.Get<RectTransform>()->ScreenRect().Center());
        game.Screen.Frame(90);
    }
    // Checks that the price was shown, in the question or on the button for one more egg.
    void ExpectSaid(int price) {
        // Runs inside the wallet's change event and therefore sees the popup or the reveal that is
        // open at the moment of the payment. With neither open there are no labels, and the
        // payment counts as unannounced.
        ++Paid;
        std::vector<Label*> labels;
        if (UiPopup* question = UiPopups::Top()) question->Object().Collect(labels);
        if (NorbleReveal* reveal = NorbleReveal::Current()) reveal->Object().Collect(labels);
        // Uses the wallet's own format, because the labels are searched for text and not for a
        // number.
        const std::string said = PlayerWallet::Format(price);
        EXPECT_TRUE(std::ranges::any_of(
            labels, [&](const Label* label) { return label->Text().find(said) != std::string::npos; }))
            << price << " was paid, and nobody had said so";
    }
    // Both ends of the distribution are included, hence the minus one: Number(12) gives 0 to 11.
    // The argument must be at least 1.
    int Number(int below) { return std::uniform_int_distribution(0, below - 1)(random); }
    // The plus one includes the far edges, so a width of 1600 gives 0 to 1600.
    Vec2 Anywhere() { return {Number(Display::Width() + 1), Number(Display::Height() + 1)}; }

    void PressAButton() {
        // Accepts an open question half of the time. Otherwise its button would be just one among
        // all those in the scene, and purchases would be rare.
        if (UiPopup* question = UiPopups::Top(); question && Number(2) == 0)
            if (const SceneObject* yes = question->Footer().Object().Find("Button1"))
                return game.Screen.Tap(yes->Get<RectTransform>()->ScreenRect().Center());
        std::vector<UiButton*> buttons;
        for (const auto& root : Scene::Roots()) root->Collect(buttons);
        if (buttons.empty()) return;
        const UiButton& button = *buttons[static_cast<std::size_t>(Number(static_cast<int>(buttons.size())))];
        // Taps a place on the screen and not the button itself, so whatever covers this place gets
        // the touch.
        game.Screen.Tap(button.Root().ScreenRect().Center());
    }

    void DoSomethingOdd() {
        constexpr Int2 Sizes[] = {{1600, 900}, {1280, 590}, {2048, 1536}, {590, 1280}, {1, 1}};
        constexpr std::int64_t Day = 24 * 60 * 60 * 1000;
        constexpr const char* Languages[] = {"en", "tr", "ar", "ja"};
        const auto& modes = ModeCatalog::Modes();
        const Int2 size = Sizes[Number(5)];
        isMeddling = true;
        // Each case returns from inside the switch, so the flag is cleared by a destructor. It
        // runs after the returned call has finished, and changes of money made by that call are
        // still covered.
        const struct Done {
            bool& Flag;
            ~Done() { Flag = false; }
        } done{isMeddling};
        switch (Number(11)) {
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
            // Draws an index from 0 to 8, so the catalogue must hold at least nine modes.
            return game.Director().Matches().StartMatch(modes[static_cast<std::size_t>(Number(9))]);
        case 6:
            return HatchAnEgg();
        case 7: // the season ends
            return Clock::FreezeUtc(Clock::UtcMilliseconds() + SeasonPass::LengthDays * Day);
        case 8: // there is a lot to claim and to merge
            PlayerStats::Count(Stat::Dashes, 500);
            SeasonPass::AddPoints(600);
            for (const NorbleClassDef& def : NorbleClasses::All()) NorbleCollection::AddCopy(def.Id);
            [[fallthrough]];
        case 9: // the money for an open question may be gone, or suddenly there
            // Each currency is drawn on its own: nothing or 9000 of the first, nothing or 900 of
            // the second.
            PlayerWallet::Set(Currency::Damla, Number(2) * 9000);
            return PlayerWallet::Set(Currency::Kristal, Number(2) * 900);
        default:
            return game.Director().Matches().ReturnToMenu();
        }
    }

    void HatchAnEgg() {
        // A second reveal, or one during a match, would break the rule that is checked after each
        // step.
        if (NorbleReveal::Current() || !game.Director().InMenu()) return;
        const EggDef& egg = NorbleClasses::Eggs()[static_cast<std::size_t>(Number(3))];
        // Hatches the same kind of egg again. The reference leads to the entry of the table and
        // not to a local copy, so it does not depend on this function still running.
        const auto again = [&egg] { return NorbleCollection::Hatch(&egg); };
        // Without a result there is nothing to reveal.
        if (const std::optional<HatchResult> hatched = again()) HatchSequence::Play(*hatched, again);
    }

    std::mt19937 random;
    bool isMeddling = false; // true while the test itself changes the player's money
};

class MenuWalk : public testing::TestWithParam<unsigned> {};

TEST_P(MenuWalk, StaysUsableWhateverIsPressed) {
    std::string exceptions;
    const int listener = Log::Listen([&](const LogLine& line) {
        // The page was closed before this answer came.
        const bool isRefusal = line.Message.ends_with("needs a connection");
        if (line.Kind == LogKind::Exception && !isRefusal) exceptions += std::string(line.Message) + "\n";
    });
    Walker walker(GetParam());
    const MainMenu& menu = walker.menu;
    int visits = 0; // steps that ended on a page
    for (int step = 0; step < 10'000; ++step) {
        walker.Step();
        walker.ExpectOneRevealAtMost();
        const std::string state = menu.AuditState();
        ASSERT_FALSE(state.starts_with("BROKEN")) << state << " after step " << step;
        visits += state.starts_with("page:");
        // Failed expectations, such as those from the wallet event, do not end a test. Stopping
        // here names the step in which they happened.
        if (HasFailure()) FAIL() << "after step " << step;
    }
    // The two lower limits prove that the walk really reached pages and bought things. Without
    // them, a menu that ignores all input could pass.
    EXPECT_GT(visits, 100);
    EXPECT_GT(walker.Paid, 10);
    EXPECT_EQ(menu.HealCount, 0);
    // The listener writes into a local string and is removed before the text is compared.
    // Exceptions logged later, while resting and visiting pages, are not collected.
    Log::Unlisten(listener);
    EXPECT_EQ(exceptions, "");

    // The walk may have left a screen of one by one pixel, on which no button can be aimed at.
    Display::SetSize(1600, 900);
    walker.Rest();
    EXPECT_EQ(menu.AuditState(), "home");
    EXPECT_NEAR(menu.PillOf(Currency::Damla).Shown(), PlayerWallet::Damla(), 0.5f);
    EXPECT_NEAR(menu.PillOf(Currency::Kristal).Shown(), PlayerWallet::Kristal(), 0.5f);
    EXPECT_EQ(menu.Profile().ShownXp(), PlayerLevel::TotalXp());
    walker.VisitPages();
    // Makes the last press independent of the mode that the walk has left selected.
    ModeCatalog::Select("sumo");
    walker.game.Screen.Tap(menu.Object().FindDeep("Play")->Get<RectTransform>()->ScreenRect().Center());
    EXPECT_EQ(menu.AuditState(), "matchmaking");
}

INSTANTIATE_TEST_SUITE_P(Seeds, MenuWalk, testing::Values(1, 4));

// Rewards are revealed one after the other. When a match starts, the rest must not appear on top of it.
TEST(SeasonRewards, StopAppearingWhenAMatchBegins) {
    RunningGame game({}, RunningGame::Beginning::Menu);
    SeasonPass::AddPoints(SeasonPass::Def().PointsToTier(20));
    GuestAccount::Current()->SeasonPremium = true;
    ProgressionPage::Open(*MainMenu::Instance(), ProgressionPage::SeasonTab);
    game.Screen.Frame(60);
    // The cast relies on the page opened above still being the current one.
    static_cast<ProgressionPage*>(MainMenu::Instance()->CurrentPage())->Season().ClaimAll();
    // The match must start while rewards are being shown. Starting it earlier would not test the
    // interruption.
    ASSERT_TRUE(game.RunUntil(&UiPopups::AnyOpen));
    game.Director().Matches().StartMatch(*ModeCatalog::Find("sumo"));
    ASSERT_TRUE(game.RunUntil([&] { return game.Director().CurrentFlow() == GameBootstrap::Flow::Match; }));
    game.Screen.Frame(60);
    EXPECT_FALSE(UiPopups::AnyOpen());
    EXPECT_FALSE(NorbleReveal::Current());
}
} // namespace
