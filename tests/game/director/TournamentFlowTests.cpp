#include "engine/render/Drawable.h"
#include "engine/scene/Scene.h"
#include "game/director/TournamentFlow.h"
#include "game/hud/tournament/PodiumScreen.h"
#include "game/hud/tournament/TournamentDirector.h"
#include "game/hud/tournament/TournamentOverlay.h"
#include "game/menu/MainMenu.h"
#include "game/player/GuestAccount.h"
#include "game/player/MatchRewards.h"
#include "game/player/PlayerProfile.h"
#include "game/player/PlayerWallet.h"
#include "game/scene/Music.h"
#include "game/ui/Loc.h"
#include "game/ui/UiButton.h"
#include "game/ui/UiPopup.h"
#include "game/ui/UiToasts.h"
#include "tests/game/support/RunningGame.h"

#include <algorithm>
#include <gtest/gtest.h>
#include <random>

namespace {
using enum TournamentState;

struct TournamentGame : RunningGame {
    explicit TournamentGame(std::vector<std::string> options = {}) : RunningGame(With(std::move(options))) {
        Steps.clear();
        Lead().Trace = [this](const std::string& step) { Steps.push_back(step); };
    }
    static std::vector<std::string> With(std::vector<std::string> options) {
        options.insert(options.end(), {"-norbleshotmode", "tournament", "-autoplay"});
        return options;
    }

    TournamentFlow& Flow() { return Director().Matches().Tournament(); }
    TournamentDirector& Lead() { return *Flow().Lead(); }
    bool ReachState(TournamentState state) {
        return RunUntil([&] { return Lead().State() == state; }, 400);
    }
    bool ReachPodium() {
        return RunUntil([&] { return Flow().Screen() != nullptr; }, 1200);
    }
    // Whatever is seen of that name.
    void Press(const char* canvas, const char* button) {
        Scene::Find(canvas)->FindDeep(button)->Get<UiButton>()->Click();
    }

    std::vector<std::string> Steps;
};

int Crowns() { return GuestAccount::Current()->Crowns; }

TEST(TournamentRoad, LeadsTheWinnerToThePodiumAndHome) {
    TournamentGame game({"-tournamentcarry"});
    EXPECT_EQ(game.Lead().State(), Intro);
    EXPECT_TRUE(game.Director().Hud().Hidden);
    EXPECT_FALSE(game.Director().Round());
    ASSERT_TRUE(game.ReachState(Round));
    EXPECT_FALSE(game.Director().Hud().Hidden);
    EXPECT_EQ(game.Director().Matches().Current()->Norbles.size(), 8u);
    EXPECT_TRUE(game.Director().Matches().RewardsAtStake());
    ASSERT_TRUE(game.ReachState(Standings));
    const std::string next = game.Steps.back();
    game.Screen.Strike(Key::Enter); // was meant for the round
    EXPECT_EQ(game.Lead().State(), Standings);
    game.Screen.Frame(60);
    game.Screen.Strike(Key::Enter);
    EXPECT_EQ(game.Lead().State(), Roulette);
    const std::string drawn = game.Steps.back().substr(game.Steps.back().rfind(' ') + 1);
    EXPECT_NE(next.find("next " + drawn), std::string::npos) << next << " but " << drawn;

    ASSERT_TRUE(game.ReachPodium());
    EXPECT_EQ(Music::Current(), MusicTrack::Podium);
    EXPECT_EQ(Crowns(), 1);
    ASSERT_TRUE(game.Lead().Reward());
    EXPECT_EQ(game.Lead().Reward()->Kristal, 3);
    std::vector<int> places;
    for (const TournamentEntry& entry : game.Flow().Book()->Entries()) places.push_back(entry.Placement);
    std::ranges::sort(places);
    EXPECT_EQ(places, (std::vector{1, 2, 3, 4, 5, 6, 7, 8}));

    game.Press("Quorbel/PodiumScreen", "Leave");
    ASSERT_TRUE(game.RunUntil([&] { return game.Director().InMenu(); }));
    EXPECT_FALSE(game.Flow().IsRunning());
    EXPECT_FALSE(UiToasts::Held());
    EXPECT_FALSE(Scene::Find("Quorbel/TournamentOverlay"));
    EXPECT_FALSE(Scene::Find("Quorbel/PodiumScreen"));
}

TEST(TournamentRoad, PaysWhoFallsAtOnceAndLetsHimWatch) {
    TournamentGame game({"-tournamentdrop"});
    ASSERT_TRUE(game.ReachState(PlayerOut));
    ASSERT_TRUE(game.Lead().Reward());
    EXPECT_EQ(game.Lead().Reward()->Placement, 8);
    EXPECT_FALSE(game.Director().Matches().RewardsAtStake());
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
    EXPECT_TRUE(game.Flow().Book()->Player().Alive());
}

TEST(TournamentRoad, StandsStillBehindAPopup) {
    TournamentGame game;
    for (const TournamentState state : {Intro, Roulette, Round}) {
        ASSERT_TRUE(game.ReachState(state));
        game.Director().OpenPause();
        game.Screen.Frame(600);
        EXPECT_EQ(game.Lead().State(), state);
        EXPECT_TRUE(UiPopups::AnyOpen());
        UiPopups::CloseAll();
    }
}

TEST(TournamentRoad, PaysNothingToWhoLeavesWhileStillIn) {
    for (const TournamentState state : {Intro, Roulette, Round, Standings}) {
        TournamentGame game({"-tournamentcarry"});
        ASSERT_TRUE(game.ReachState(state));
        game.Director().Matches().ReturnToMenu();
        game.Screen.Frame();
        EXPECT_EQ(Scene::Find("Quorbel/TournamentOverlay") != nullptr, true) << "it goes behind the wipe";
        ASSERT_TRUE(game.RunUntil([&] { return game.Director().InMenu(); }));
        EXPECT_FALSE(MatchRewards::Unshown);
        EXPECT_EQ(GuestAccount::Current()->Tournaments, 0);
        EXPECT_FALSE(UiToasts::Held());

        MainMenu::Instance()->PlayMode("sumo");
        ASSERT_TRUE(game.RunUntil([&] { return game.Director().Round() != nullptr; }, 30));
        EXPECT_FALSE(game.Director().Hud().Hidden);
        ASSERT_TRUE(game.PlayUntil(RoundPhase::Playing));
        game.Screen.Strike(Key::R);
        EXPECT_EQ(game.Round().Phase(), RoundPhase::Countdown) << "its restart key is back";
    }
}

// Whole tournaments in the hands of somebody who presses and pauses at odd moments, and leaves some of them.
TEST(TournamentRoad, SurvivesOddPlayersAndLeavesNothingBehind) {
    TournamentGame game;
    const ModeDef& mode = *game.Director().Matches().Mode();
    std::mt19937 random(5);
    const auto number = [&](int below) { return std::uniform_int_distribution(0, below - 1)(random); };
    std::size_t drawables = 0;
    for (int turn = 0; turn < 12; ++turn) {
        SCOPED_TRACE(turn);
        const int leavesAfter = turn % 3 == 0 ? 60 * number(90) : 1'000'000;
        int frames = 0;
        for (; frames < 60'000 && !game.Flow().Screen() && !game.Director().InMenu(); frames += 10) {
            game.Screen.Frame(10);
            if (game.Director().CurrentFlow() != GameBootstrap::Flow::Match) continue;
            if (frames > leavesAfter) game.Director().Matches().ReturnToMenu();
            if (number(40) == 0) game.Screen.Strike(number(2) ? Key::Enter : Key::R);
            if (number(40) == 0) game.Lead().Skip();
            if (number(90) == 0) game.Director().OpenPause();
            if (UiPopups::AnyOpen()) UiPopups::CloseAll();
            if (number(200) == 0) Loc::SetLanguage(number(2) ? "ar" : "en", false);
        }
        ASSERT_LT(frames, 60'000) << "it never ends";
        if (game.Flow().Screen()) {
            std::vector<int> places;
            for (const TournamentEntry& entry : game.Flow().Book()->Entries()) places.push_back(entry.Placement);
            std::ranges::sort(places);
            EXPECT_EQ(places, (std::vector{1, 2, 3, 4, 5, 6, 7, 8}));
            game.Director().Matches().ReturnToMenu();
        }
        ASSERT_TRUE(game.RunUntil([&] { return game.Director().InMenu(); }));
        EXPECT_FALSE(UiToasts::Held());
        game.Screen.Frame(60);
        if (turn == 1) drawables = Drawable::All().size();
        if (turn > 1) EXPECT_LE(Drawable::All().size(), drawables + 5);
        game.Director().Travel(GameBootstrap::Flow::Match, [&] { game.Director().Matches().StartGameMode(mode); });
        ASSERT_TRUE(game.RunUntil([&] { return game.Director().CurrentFlow() == GameBootstrap::Flow::Match; }));
    }
}
} // namespace
