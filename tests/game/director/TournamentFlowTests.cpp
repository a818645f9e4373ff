/*
 * Plays whole tournaments in the running game and checks states, payment, pausing, leaving and
 * memory on the way. A test drives a TournamentGame, whose helpers advance frames until a
 * condition holds, and then reads the director, the flow, the scene and the account. The path runs
 * through Intro, Roulette, Round and Standings, with PlayerOut when the player drops out, until
 * the podium screen appears. Account and wallet outlast a single tournament, so payment is checked
 * against a value noted earlier or in a fresh game.
 */
#include "engine/app/Display.h"
#include "engine/base/Clock.h"
#include "engine/base/HeapCounter.h"
#include "engine/render/Drawable.h"
#include "engine/render/ImageFile.h"
#include "engine/store/Files.h"
#include "engine/text/ShapedText.h"
#include "game/hud/tournament/PodiumScreen.h"
#include "game/hud/tournament/TournamentOverlay.h"
#include "game/menu/MainMenu.h"
#include "game/player/GuestAccount.h"
#include "game/player/PlayerProfile.h"
#include "game/player/PlayerWallet.h"
#include "game/player/progress/MatchRewards.h"
#include "game/scene/sound/AudioKit.h"
#include "game/scene/sound/Music.h"
#include "game/ui/UiPopup.h"
#include "game/ui/UiToasts.h"
#include "game/ui/text/Loc.h"
#include "tests/game/director/TournamentGame.h"
#include "tests/game/support/Photographer.h"
#include "tests/support/HeldMemory.h"

#include <gtest/gtest.h>
#include <optional>
#include <random>

namespace {
using enum TournamentState;

int Crowns() { return GuestAccount::Current()->Crowns; }

TEST(TournamentRoad, LeadsTheWinnerToThePodiumAndHome) {
    TournamentGame game({"-tournamentcarry"});
    Photographer photographer;
    EXPECT_EQ(game.Lead().State(), Intro);
    EXPECT_TRUE(game.Director().Hud().Hidden);
    EXPECT_FALSE(game.Director().Round());
    ASSERT_TRUE(game.ReachState(Round));
    EXPECT_FALSE(game.Director().Hud().Hidden);
    EXPECT_EQ(game.Director().Matches().Current()->Norbles.size(), 8u);
    EXPECT_TRUE(game.Director().Matches().RewardsAtStake());
    ASSERT_TRUE(game.ReachState(Standings));
    // Kept now, because the roulette adds further steps and this one would no longer be the last.
    const std::string next = game.Steps.back();
    game.Screen.Strike(Key::Enter); // pressed too late: it was meant for the round
    EXPECT_EQ(game.Lead().State(), Standings);
    // Time has to pass before Enter counts here: the same key was ignored right after the round
    // and moves on to the roulette after these frames.
    game.Screen.Frame(130);
    photographer.Take("road_standings");
    game.Screen.Strike(Key::Enter);
    EXPECT_EQ(game.Lead().State(), Roulette);
    // Takes the last word of the step: "a b c" gives "c". Without a space, rfind returns npos, and
    // npos + 1 wraps to 0, which keeps the whole text.
    const std::string drawn = game.Steps.back().substr(game.Steps.back().rfind(' ') + 1);
    // The standings must have announced the same game that the roulette then stops at.
    EXPECT_NE(next.find("next " + drawn), std::string::npos) << next << " but " << drawn;

    ASSERT_TRUE(game.ReachPodium());
    EXPECT_EQ(Music::Current(), MusicTrack::Podium);
    EXPECT_EQ(Crowns(), 1);
    ASSERT_TRUE(game.Lead().Reward());
    EXPECT_EQ(game.Lead().Reward()->Kristal, 3);
    game.ExpectAllPlaces();
    game.Screen.Frame(250);
    photographer.Take("road_podium");

    game.Press("Quorbel/PodiumScreen", "Leave");
    // Leaving takes some frames, so the checks for leftovers wait until the menu is there.
    ASSERT_TRUE(game.RunUntil([&] { return game.Director().InMenu(); }));
    EXPECT_FALSE(game.Flow().IsRunning());
    EXPECT_FALSE(UiToasts::Held());
    EXPECT_FALSE(Scene::Find("Quorbel/TournamentOverlay"));
    EXPECT_FALSE(Scene::Find("Quorbel/PodiumScreen"));
}

TEST(TournamentRoad, PaysAtOnceWhenThePlayerIsOutAndLetsThemWatch) {
    TournamentGame game({"-tournamentdrop"});
    ASSERT_TRUE(game.ReachState(PlayerOut));
    ASSERT_TRUE(game.Lead().Reward());
    // The player is the first of eight to go, which makes this the last place.
    EXPECT_EQ(game.Lead().Reward()->Placement, 8);
    EXPECT_FALSE(game.Director().Matches().RewardsAtStake());
    // Noted after the payment at PlayerOut, so equal values at the podium prove that the rest of
    // the tournament paid nothing more.
    const int damla = PlayerWallet::Get(Currency::Damla), matches = GuestAccount::Current()->Matches;
    game.Screen.Frame(60);
    game.Press("Quorbel/TournamentOverlay", "Spectate");
    ASSERT_TRUE(game.ReachState(Round));
    EXPECT_FALSE(game.Director().Player());
    EXPECT_EQ(game.Director().Matches().Current()->Norbles.size(), 5u);
    ASSERT_TRUE(game.ReachPodium());
    EXPECT_EQ(PlayerWallet::Get(Currency::Damla), damla) << "paid once";
    EXPECT_EQ(GuestAccount::Current()->Matches, matches);

    game.Press("Quorbel/PodiumScreen", "Again");
    ASSERT_TRUE(game.RunUntil([&] { return game.Lead().State() == Intro; }));
    EXPECT_EQ(Music::Current(), MusicTrack::Arena);
    // The new tournament must not inherit the player's elimination from the last one.
    EXPECT_TRUE(game.Flow().Current()->Player().Alive());
}

TEST(TournamentRoad, PausesBehindAPopup) {
    TournamentGame game;
    // One tournament passes through the three states in this order, so closing the popup must also
    // let it go on to the next state.
    for (const TournamentState state : {Intro, Roulette, Round}) {
        ASSERT_TRUE(game.ReachState(state));
        game.Director().OpenPause();
        game.Screen.Frame(600);
        EXPECT_EQ(game.Lead().State(), state);
        EXPECT_TRUE(UiPopups::AnyOpen());
        UiPopups::CloseAll();
    }
}

// After a tournament, a normal match must work as usual.
void ExpectUsualMatch(TournamentGame& game) {
    MainMenu::Instance()->PlayMode("sumo");
    ASSERT_TRUE(game.RunUntil([&] { return game.Director().Round() != nullptr; }, 30));
    EXPECT_FALSE(game.Director().Hud().Hidden);
    EXPECT_FALSE(UiToasts::Held());
    ASSERT_TRUE(game.PlayUntil(RoundPhase::Playing));
    // A pause or an effect of the tournament must not leave the clock slowed or stopped.
    EXPECT_EQ(Clock::Scale(), 1);
    game.Screen.Strike(Key::R);
    EXPECT_EQ(game.Round().Phase(), RoundPhase::Countdown) << "its restart key is back";
}

TEST(TournamentRoad, PaysNothingWhenThePlayerLeavesEarly) {
    for (const TournamentState state : {Intro, Roulette, Round, Standings}) {
        // A new game for each state, so the zero tournaments expected below cannot be blurred by
        // an earlier pass.
        TournamentGame game({"-tournamentcarry"});
        ASSERT_TRUE(game.ReachState(state));
        game.Director().Matches().ReturnToMenu();
        // One frame after the request the overlay must still exist, since the wipe has not covered
        // it yet.
        game.Screen.Frame();
        EXPECT_EQ(Scene::Find("Quorbel/TournamentOverlay") != nullptr, true) << "it goes behind the wipe";
        ASSERT_TRUE(game.RunUntil([&] { return game.Director().InMenu(); }));
        EXPECT_FALSE(MatchRewards::Unshown);
        EXPECT_EQ(GuestAccount::Current()->Tournaments, 0);
        ExpectUsualMatch(game);
    }
}

// A player who presses keys, pauses, rotates the phone and changes the language at odd moments, and sometimes leaves.
class OddPlayer {
public:
    OddPlayer(TournamentGame& game, unsigned seed) : game(game), random(seed) {}

    // Gives 0 to below - 1, so Number(9) gives 0 to 8. The argument must be at least 1, because a
    // distribution needs a range that isn't reversed.
    int Number(int below) { return std::uniform_int_distribution(0, below - 1)(random); }
    void DoSomething() {
        // Seven of the nine numbers have a case of their own; 7 and 8 both end in the default, so
        // a tap is twice as likely as each other action.
        switch (Number(9)) {
        case 0:
            return game.Screen.Strike(Key::Enter);
        case 1:
            return game.Screen.Strike(Key::R);
        case 2:
            return game.Screen.Strike(Key::Escape); // opens or closes the pause menu
        case 3:
            return game.Lead().Skip();
        case 4:
            return game.Screen.Frame(1, 0.7f);
        case 5:
            Loc::SetLanguage(OneOf({"en", "tr", "ar", "ja"}), false);
            return;
        case 6: {
            const Int2 size = OneOf<Int2>({{1600, 900}, {1280, 590}, {2048, 1536}, {900, 1600}});
            return Display::SetSize(size.x, size.y);
        }
        default:
            // The braces fix the order, x before y, so the same seed gives the same taps. Both
            // numbers stay below the display's current size.
            return game.Screen.Tap({Number(Display::Width()), Number(Display::Height())});
        }
    }

private:
    // The list must not be empty. Callers with nested braces have to name the type, as in
    // OneOf<Int2>, because it cannot be deduced from them.
    template <class Value> Value OneOf(std::initializer_list<Value> values) {
        return values.begin()[Number(static_cast<int>(values.size()))];
    }

    TournamentGame& game;
    std::mt19937 random;
};

// Counts taken at one moment. Two of them are compared to see whether something piles up from one
// tournament to the next.
struct Held {
    int Objects;
    std::size_t Drawables;
    std::int64_t Pieces;
};

// Counts the objects that exist once nothing happens on the home screen.
Held CountAtHome(TournamentGame& game) {
    // Also removes listeners whose owners are gone.
    for (const char* language : {"tr", "en"}) Loc::SetLanguage(language, false);
    // The odd player may have left another size or language. Each count is taken in English at
    // this size, or the numbers could not be compared.
    Display::SetSize(1600, 900);
    // Runs again on each check, so a popup that opens while waiting is closed too.
    const auto isCalm = [] {
        UiPopups::CloseAll(); // popups about new levels and seasons
        return !MainMenu::Instance()->Busy() && !MatchRewards::Unshown;
    };
    EXPECT_TRUE(game.RunUntil(isCalm, 60));
    ImageFile::FinishSaving(); // the same thread reads the menu's pictures again after a match
    game.Screen.Frame(120);
    ShapedText::ForgetAll(); // empties a cache of recent texts
    return {RunningGame::CountObjects(), Drawable::All().size(), HeldPieces()};
}

// Plays twenty turns with changing behaviour, checks the payment after each, and compares what
// exists in the menu early on with what exists at the end.
TEST(TournamentRoad, SurvivesOddInputAndLeavesNothingBehind) {
    TournamentGame game;
    OddPlayer player(game, 5);
    // Filled in turn 8 at the latest possible start of counting: 8 % 3 is 2, so that turn doesn't
    // play again from the podium but goes to the menu.
    std::optional<Held> before;
    for (int turn = 0; turn < 20; ++turn) {
        SCOPED_TRACE(turn);
        // Turns 0, 4, 8, 12 and 16 get no odd input; turns 4, 9, 14 and 19 leave early.
        const bool isOdd = turn % 4 != 0, leaves = turn % 5 == 4;
        // Leaving comes after 0 to 5340 frames. The million lies beyond the loop's limit of
        // 60,000, so the other turns never leave by themselves.
        const int leavesAfter = leaves ? 60 * player.Number(90) : 1'000'000,
                  paid = GuestAccount::Current()->Tournaments;
        bool hasEnded = false; // the player is out, or the tournament is over
        int frames = 0;
        for (; frames < 60'000 && !game.Flow().Screen() && !game.Director().InMenu(); frames += 10) {
            game.Screen.Frame(10);
            // The flow is checked first, because the director is read only during a match. After
            // an abort hasEnded keeps its value, so leaving doesn't count as an end.
            if (game.Director().CurrentFlow() != GameBootstrap::Flow::Match || game.Lead().State() == Aborted) continue;
            hasEnded = !game.Flow().Current()->Player().Alive() || game.Flow().Current()->Finished();
            if (frames > leavesAfter)
                game.Director().Matches().ReturnToMenu();
            else if (isOdd && player.Number(15) == 0)
                player.DoSomething();
            // An open popup holds the tournament, so it must close at some point or the turn would
            // run into the frame limit.
            if (UiPopups::AnyOpen() && player.Number(20) == 0) UiPopups::CloseAll();
        }
        ASSERT_LT(frames, 60'000) << "it never ends";
        // The bool adds 0 or 1: with 3 paid before, an ended tournament must give 4 and an
        // abandoned one 3.
        EXPECT_EQ(GuestAccount::Current()->Tournaments, paid + hasEnded) << "paid once, and for nothing but an end";
        if (game.Flow().Screen()) {
            game.ExpectAllPlaces();
            EXPECT_FALSE(UiToasts::Held());
            if (turn % 3 == 1) {
                game.Press("Quorbel/PodiumScreen", "Again");
                // The old podium must be gone first, or the next turn's loop would stop before its
                // first frame.
                ASSERT_TRUE(game.RunUntil([&] { return !game.Flow().Screen(); }));
                continue;
            }
            game.Press("Quorbel/PodiumScreen", "Leave");
        }
        ASSERT_TRUE(game.RunUntil([&] { return game.Director().InMenu(); }));
        EXPECT_FALSE(UiToasts::Held());
        const Held now = CountAtHome(game);
        if (turn > 7 && !before) before = now; // by now every game was played and every picture shown
        MainMenu::Instance()->PlayMode("tournament");
        ASSERT_TRUE(game.RunUntil([&] { return game.Flow().IsRunning(); }, 30));
    }
    // Some tournament is running here in either case, started from the podium or from the menu in
    // the last turn.
    game.Director().Matches().ReturnToMenu();
    ASSERT_TRUE(game.RunUntil([&] { return game.Director().InMenu(); }));
    const Held after = CountAtHome(game);
    EXPECT_LE(after.Objects, before->Objects + 15) << "ripples and sparks come and go";
    EXPECT_LE(after.Drawables, before->Drawables + 5);
    EXPECT_LE(after.Pieces, before->Pieces + 200);
    ExpectUsualMatch(game);
}

// Once all animations have ended, the countdown is the only thing that changes.
TEST(TournamentRoad, TakesNoMemoryWhileNothingHappens) {
    TournamentGame game({"-tournamentcarry"});
    for (const MusicTrack track : {MusicTrack::Arena, MusicTrack::Final, MusicTrack::Podium})
        AudioKit::MusicClip(track)->LoadNow(); // music loads on another thread, which also takes memory
    // Lets the given seconds pass at 60 frames each, so 2.5 means 150 frames, and then counts the
    // frames out of the next 60 in which the heap total grew.
    const auto expectCalm = [&](const char* what, float after) {
        SCOPED_TRACE(what);
        game.Screen.Frame(RoundToInt(60 * after));
        Files::Flush(); // writing files on another thread also takes memory
        int busy = 0;
        for (int frame = 0; frame < 60; ++frame) {
            const std::int64_t before = HeapCounter::Total();
            game.Screen.Frame();
            // Adds one for a frame, however many times it took memory.
            busy += HeapCounter::Total() > before;
        }
        EXPECT_LE(busy, 3);
    };
    expectCalm("intro", 2.5f);
    ASSERT_TRUE(game.ReachState(Roulette));
    expectCalm("roulette", 3.4f);
    ASSERT_TRUE(game.ReachState(Standings));
    expectCalm("standings", 3);
    ASSERT_TRUE(game.ReachPodium());
    expectCalm("podium", 10);
}
} // namespace
