/*
 * Plays a complete running game by touch and keys, from the home screen into matches and
 * tournaments and back, and checks that the home screen ends up telling the truth. The base
 * fixture owns the game and the helpers that tap, wait and choose a mode; the derived ones add
 * start options and, for tournaments, a whole scripted run. The helpers wait by running frames, so
 * the condition of a wait is looked at again after each frame. After a match the rewards must
 * first finish arriving, and only then are the counters compared with the player's account.
 */
#include "engine/base/Clock.h"
#include "engine/base/HeapCounter.h"
#include "engine/base/MainThread.h"
#include "engine/render/ImageFile.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Label.h"
#include "engine/ui/RectTransform.h"
#include "game/director/TournamentFlow.h"
#include "game/hud/tournament/PodiumScreen.h"
#include "game/menu/MainMenu.h"
#include "game/menu/TournamentPage.h"
#include "game/player/GuestAccount.h"
#include "game/player/ModeCatalog.h"
#include "game/player/PlayerWallet.h"
#include "game/player/progress/MatchRewards.h"
#include "game/player/progress/PlayerLevel.h"
#include "game/player/progress/SeasonPass.h"
#include "game/scene/sound/AudioKit.h"
#include "game/scene/sound/Music.h"
#include "game/screens/rewards/CurrencyPill.h"
#include "game/screens/rewards/ProfileChip.h"
#include "game/screens/rewards/SeasonBanner.h"
#include "game/ui/UiButton.h"
#include "game/ui/UiPopup.h"
#include "tests/game/support/RunningGame.h"

#include <gtest/gtest.h>
#include <malloc.h>

namespace {
// Plays the whole game from the home screen, by tapping visible buttons.
struct MenuRoad : testing::Test {
    // The default argument lets TEST_F create this fixture without arguments, while derived
    // fixtures hand over their start options.
    explicit MenuRoad(std::vector<std::string> options = {}) : game(std::move(options), RunningGame::Beginning::Menu) {}

    // Must stay above the menu: members are initialised in this order, and the reference below is
    // taken from the game that has just started.
    RunningGame game;
    MainMenu& menu = *MainMenu::Instance();

    using Flow = GameBootstrap::Flow;
    // Gives up after the 15 seconds that Wait allows by default, and then returns false.
    bool Reaches(Flow flow) {
        return Wait([&] { return game.Director().CurrentFlow() == flow; });
    }
    // Runs frames until the condition holds or the given seconds of frame time have passed. No
    // frame runs if it holds at once. The condition is asked once more for the result, so one with
    // side effects, like the one that closes popups, must bear an extra call.
    template <class Condition> bool Wait(Condition met, float most = 15) {
        for (float passed = 0; !met() && passed < most; passed += TouchScreen::FrameTime) game.Screen.Frame();
        return met();
    }
    // Finds the object by name below the given one and taps the centre of its rectangle. When the
    // name is not found, ASSERT_TRUE leaves only this helper: the failure is recorded, and the
    // calling test goes on.
    void Tap(SceneObject& within, std::string_view name) {
        SceneObject* object = within.FindDeep(name);
        ASSERT_TRUE(object) << name;
        game.Screen.Tap(object->Get<RectTransform>()->ScreenRect().Center());
        game.Screen.Frame(40);
    }
    // Starts from the home screen and ends there again, with the mode selected. The card can lie
    // outside the visible row of the carousel, where a tap would miss it, so the row is turned
    // first.
    void Choose(const ModeDef& mode) {
        Tap(menu.Object(), "Mode");
        SceneObject& page = menu.CurrentPage()->Object();
        SceneObject& card = *page.FindDeep("Mode_" + mode.Id);
        const Rect row = page.FindDeep("Carousel")->Get<RectTransform>()->ScreenRect();
        // Measured anew at each call, because the card moves when the carousel turns. The row is
        // measured only once.
        const auto place = [&] { return card.Get<RectTransform>()->ScreenRect().Center().x; };
        // Turns at most four times. If the row reaches from 100 to 900 and the card is centred at
        // 1200, Next is tapped until the centre is at 900 or less; a centre below 100 asks for
        // Prev.
        for (int turn = 0; turn < 4 && (place() < row.X || place() > row.XMax()); ++turn) {
            Tap(page, place() < row.X ? "Prev" : "Next");
            game.Screen.Frame(60);
        }
        Tap(card, "Action");
        EXPECT_TRUE(Wait([&] { return menu.AuditState() == "home"; }, 2));
        // Compares addresses, so the mode passed in must be the catalogue's own object and not a
        // copy.
        EXPECT_EQ(&ModeCatalog::Selected(), &mode);
        game.Screen.Frame(40);
    }
    // Only starts the way out. Callers still have to wait until the menu is reached.
    void LeaveThroughPause() {
        game.Screen.Strike(Key::Escape);
        game.Screen.Frame(40);
        Tap(UiPopups::Top()->Object(), "Home");
        // The game asks whether to give up the rewards.
        if (UiPopups::AnyOpen()) Tap(UiPopups::Top()->Object(), "Button1");
    }
    // Waits until all rewards have arrived, and closes the popups of new levels.
    void LetRewardsFly() {
        // Without this first wait, the one below could succeed at once, before the menu has begun
        // to show the rewards.
        if (MatchRewards::Unshown) EXPECT_TRUE(Wait([&] { return menu.Busy(); }, 2));
        EXPECT_TRUE(Wait(
            [&] {
                // An open popup would keep the wait from ending, so the top one is closed each
                // time the condition is asked.
                if (UiPopups::AnyOpen()) UiPopups::CloseTop();
                return !menu.Busy() && !UiPopups::AnyOpen();
            },
            30));
        // Leaves the counters 120 more frames to settle before callers compare them.
        game.Screen.Frame(120);
    }
    // The shown currencies may be off by half a unit, while experience and season points must
    // match exactly.
    void ExpectTrueCounters() const {
        EXPECT_NEAR(menu.PillOf(Currency::Damla).Shown(), PlayerWallet::Damla(), 0.5f);
        EXPECT_NEAR(menu.PillOf(Currency::Kristal).Shown(), PlayerWallet::Kristal(), 0.5f);
        EXPECT_EQ(menu.Profile().ShownXp(), PlayerLevel::TotalXp());
        EXPECT_EQ(menu.Season().ShownPoints(), SeasonPass::Points());
    }
};

TEST_F(MenuRoad, LeadsIntoAMatchAndBackAndLeavesNothingBehind) {
    const auto memory = [] {       // most of it belongs to meshes and textures
        ImageFile::FinishSaving(); // some pictures are read again after each match
        MainThread::RunPosted();
        const struct mallinfo2 taken = mallinfo2();
        // In glibc, uordblks counts the bytes in use in the normal heap and hblkhd those in blocks
        // mapped separately. Large allocations usually land in the second group, so one number
        // alone would miss part of the pictures.
        return taken.uordblks + taken.hblkhd;
    };
    // The menu prepares its pages step by step: another thread reads their pictures, and frames paint the rest.
    for (int step = 0; step < 300; ++step) {
        ImageFile::FinishSaving();
        game.Screen.Frame();
    }
    int objects = 0;
    std::size_t bytes = 0;
    for (int trip = 0; trip < 50; ++trip) {
        SCOPED_TRACE(trip);
        // Each trip relies on the previous one having ended on the home screen, so going on after
        // a failure would make no sense.
        ASSERT_EQ(menu.AuditState(), "home");
        Tap(menu.Object(), "Play");
        EXPECT_EQ(menu.AuditState(), "matchmaking");
        ASSERT_TRUE(Reaches(Flow::Match));
        EXPECT_EQ(menu.AuditState(), "hidden");
        EXPECT_EQ(game.Director().Matches().Current()->Norbles.size(), 8u);
        game.Screen.Frame(30);
        LeaveThroughPause();
        ASSERT_TRUE(Reaches(Flow::Menu));
        EXPECT_FALSE(game.Director().Matches().Current());
        EXPECT_EQ(Clock::Scale(), 1) << "the pause is over";
        game.Screen.Frame(90);
        // The baselines are taken after the second and the tenth trip, so that things created once
        // and then kept do not count as growth. From the tenth trip on, 40 trips together must add
        // less than 1,000,000 bytes, which is 25,000 per trip on average.
        if (trip == 1) objects = RunningGame::CountObjects();
        if (trip == 9) bytes = memory();
    }
    EXPECT_LT(memory(), bytes + 1'000'000) << "a picture of the home screen alone takes more";
    EXPECT_LE(RunningGame::CountObjects(), objects + 20) << "ripples and sparks come and go";
}

// Starts with -autoplay, so that tests can wait for the end of a match without steering the
// player.
struct MenuRoadOfBots : MenuRoad {
    MenuRoadOfBots() : MenuRoad({"-autoplay"}) {}
};

// The kind of mode decides the way back: a playground is left through the pause, a tournament from
// its podium, and the others from their results. Only the last two must have rewards waiting on
// the way out.
TEST_F(MenuRoadOfBots, LeadsThroughEveryMode) {
    for (const ModeDef& mode : ModeCatalog::Modes()) {
        SCOPED_TRACE(mode.Id);
        Choose(mode);
        Tap(menu.Object(), "Play");
        ASSERT_TRUE(Reaches(Flow::Match));
        if (mode.Kind == GameModeKind::Playground) {
            game.Screen.Frame(120);
            LeaveThroughPause();
        } else if (mode.Kind == GameModeKind::Tournament) {
            const TournamentFlow& tournament = game.Director().Matches().Tournament();
            ASSERT_TRUE(game.RunUntil([&] { return tournament.Screen() != nullptr; }, 900));
            game.Screen.Frame(240); // until the buttons have appeared
            ASSERT_TRUE(MatchRewards::Unshown);
            Tap(*Scene::Find("Quorbel/PodiumScreen"), "Leave");
        } else {
            ASSERT_TRUE(game.PlayUntil(RoundPhase::Results));
            game.Screen.Frame(120);
            ASSERT_TRUE(MatchRewards::Unshown);
            Tap(*Scene::Find("Quorbel/HUD"), "HomeButton");
        }
        ASSERT_TRUE(Reaches(Flow::Menu));
        // Also prepares the next mode, because Choose needs a home screen without popups on top.
        LetRewardsFly();
        EXPECT_FALSE(MatchRewards::Unshown);
        ExpectTrueCounters();
    }
}

// Plays a tournament from its page to the podium and back home, using only visible buttons.
struct TournamentFromMenu : MenuRoad {
    // The derived fixtures differ only in this second option, so the same run covers both
    // outcomes.
    explicit TournamentFromMenu(std::string fate) : MenuRoad({"-autoplay", std::move(fate)}) {}

    // Joins from the page, answers the overlay whenever it appears, and leaves from the podium.
    // With keys the answer is Enter, otherwise a tap on a button.
    void PlayTournament(bool withKeys) {
        SceneObject& page = menu.OpenPage<TournamentPage>()->Object();
        game.Screen.Frame(60);
        Tap(page, "Join");
        ASSERT_TRUE(Reaches(Flow::Match));
        const TournamentFlow& tournament = game.Director().Matches().Tournament();
        ASSERT_TRUE(tournament.IsRunning());
        // One pass runs 60 frames. The loop ends with the podium or after 900 passes, and the
        // assertion behind it tells the two apart.
        for (int second = 0; second < 900 && !tournament.Screen(); ++second) {
            game.Screen.Frame(60);
            const SceneObject* overlay = Scene::Find("Quorbel/TournamentOverlay");
            // Presses nothing while the overlay is missing or inactive, or while no match is on
            // screen.
            if (game.Director().CurrentFlow() != Flow::Match || !overlay || !overlay->IsActive()) continue;
            if (withKeys) {
                game.Screen.Strike(Key::Enter);
                continue;
            }
            std::vector<UiButton*> buttons;
            overlay->Collect(buttons);
            // Taps the first button that is not called Leave, since the run has to go on to the
            // podium, and then waits for the next pass.
            for (const UiButton* button : buttons)
                if (button->Object().Name() != "Leave") {
                    game.Screen.Tap(button->Root().ScreenRect().Center());
                    break;
                }
        }
        ASSERT_TRUE(tournament.Screen());
        game.Screen.Frame(240); // until the buttons have appeared
        ASSERT_TRUE(MatchRewards::Unshown);
        Tap(*Scene::Find("Quorbel/PodiumScreen"), "Leave");
        ASSERT_TRUE(Reaches(Flow::Menu));
        LetRewardsFly();
        ExpectTrueCounters();
        EXPECT_EQ(GuestAccount::Current()->Tournaments, 1);
    }
};
struct TournamentOfAWinner : TournamentFromMenu {
    TournamentOfAWinner() : TournamentFromMenu("-tournamentcarry") {}
};
struct TournamentOfALoser : TournamentFromMenu {
    TournamentOfALoser() : TournamentFromMenu("-tournamentdrop") {}
};

TEST_F(TournamentOfAWinner, CanBePlayedWithOneFinger) { PlayTournament(false); }
TEST_F(TournamentOfAWinner, CanBePlayedWithKeys) { PlayTournament(true); }
TEST_F(TournamentOfALoser, CanBePlayedWithOneFinger) { PlayTournament(false); }
TEST_F(TournamentOfALoser, CanBePlayedWithKeys) { PlayTournament(true); }

// Needs no tap at all: the start option alone must lead from the menu into a match.
struct QuickPlay : MenuRoad {
    QuickPlay() : MenuRoad({"-quickplay"}) {}
};

TEST_F(QuickPlay, StartsAMatchByItself) { EXPECT_TRUE(Reaches(Flow::Match)); }

// A match can start at any time, for example when the host of a room starts it.
TEST_F(MenuRoadOfBots, AMatchCanStartWhileRewardsArrive) {
    MatchRewards::Grant(1, 8, true);
    MatchRewards::Unshown->Levels.resize(1); // a new level, which shows a popup
    // Interrupts the same rewards at four moments, after 12, 90, 132 and 270 frames. They are
    // granted once before the loop, which works only because an interrupted show leaves them
    // unshown.
    for (const float seconds : {0.2f, 1.5f, 2.2f, 4.5f}) {
        SCOPED_TRACE(seconds);
        menu.PlayRewards(MatchRewards::Unshown);
        ASSERT_TRUE(menu.Busy());
        game.Screen.Frame(RoundToInt(seconds * 60));
        game.Director().Matches().StartMatch(ModeCatalog::Modes().front());
        ASSERT_TRUE(Reaches(Flow::Match));
        EXPECT_FALSE(menu.Busy());
        EXPECT_EQ(menu.FlightLayer().Object().ChildCount(), 0);
        EXPECT_TRUE(MatchRewards::Unshown) << "it was not seen";
        game.Screen.Frame(60);
        EXPECT_FALSE(UiPopups::AnyOpen());
        LeaveThroughPause();
        ASSERT_TRUE(Reaches(Flow::Menu));
        // The menu has to take up the unseen rewards by itself after the return.
        ASSERT_TRUE(Wait([&] { return menu.Busy(); }, 2));
    }
    LetRewardsFly();
    ExpectTrueCounters();
}

// Texts and badges that follow changing values check them only now and then. All other frames just animate.
TEST_F(MenuRoad, TakesNoMemoryWhileNothingHappens) {
    AudioKit::MusicClip(MusicTrack::Lobby)->LoadNow(); // music loads on another thread, which also takes memory
    // The pictures of the pages also load on another thread, one after the other.
    for (int picture = 0; picture < 80; ++picture) {
        ImageFile::FinishSaving();
        game.Screen.Frame(8);
    }
    // Counts the frames in which the heap total rose. Fewer than 60 of 600 may do so, less than
    // one in ten. The largest rise is kept only for the failure message.
    int busy = 0;
    std::int64_t most = 0;
    for (int frame = 0; frame < 600; ++frame) {
        const std::int64_t before = HeapCounter::Total();
        game.Screen.Frame();
        busy += HeapCounter::Total() > before;
        most = std::max(most, HeapCounter::Total() - before);
    }
    EXPECT_LT(busy, 60) << most;
}

// Escape goes back one layer at a time: the first press leaves the matchmaking, the second one on
// the home screen opens a question, and the third closes this question without ending the game.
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
