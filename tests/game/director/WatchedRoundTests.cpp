/*
 * Checks what a player sees after dropping out: the remaining Norbles in the picture, and no
 * buttons but the pause button. The test replaces the director's StartRound to choose the games of
 * rounds two and three, and Watch then follows each round frame by frame.
 */
#include "engine/render/Camera.h"
#include "game/hud/tournament/Tournament.h"
#include "game/scene/Ground.h"
#include "tests/game/director/TournamentGame.h"
#include "tests/game/support/Photographer.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

namespace {
using enum GameModeKind;

// A player who is out watches the others: five of them in the second round, three in the last.
struct WatchedRounds : testing::TestWithParam<std::pair<GameModeKind, GameModeKind>> {};

void Watch(TournamentGame& game, Photographer& photographer) {
    const std::string name = fmt::format("{}_{}", ModeCatalog::Of(game.Director().Matches().Current()->Kind).Name,
                                         game.Director().Matches().Current()->Norbles.size());
    SCOPED_TRACE(name);
    ASSERT_TRUE(game.PlayUntil(RoundPhase::Playing, 10));
    EXPECT_FALSE(game.Director().Player());
    const SceneObject& hud = *Scene::Find("Quorbel/HUD");
    int seen = 0, all = 0;
    // Stops after 5400 frames even if the round is still going.
    for (int frame = 0; game.Round().Phase() == RoundPhase::Playing && frame < 60 * 90; ++frame) {
        game.Screen.Frame();
        // Looks at every thirtieth frame, starting with the first.
        if (frame % 30 > 0) continue;
        std::vector<UiButton*> buttons;
        hud.Collect(buttons);
        for (const UiButton* button : buttons)
            if (button->IsActive() && button->Object().Name() != "PauseButton")
                ADD_FAILURE() << button->Object().Name();
        for (const NorbleBody* body : game.Round().Norbles()) {
            if (!body->Collides()) continue;
            // Viewport coordinates run from 0 to 1 across the picture, so the test below asks
            // whether the point lies inside it.
            const Vec3 place = Camera::Main()->ToViewport(Ground::ToWorld(body->Position, 0.5f));
            ++all;
            seen += place.x > 0 && place.x < 1 && place.y > 0 && place.y < 1;
        }
        // Frames 180 and 720 are multiples of 30; others would be skipped above and give no
        // picture.
        if (frame == 60 * 3 || frame == 60 * 12) photographer.Take(fmt::format("watch_{}_{}", name, frame / 60));
    }
    // Without this, a round with nobody to count would pass below as 0 >= 0.
    EXPECT_GT(all, 0);
    // In a race, the last ones may be far behind and out of the picture: ten races showed 42 to 66 percent.
    EXPECT_GE(seen, (game.Director().Matches().Current()->Kind == Race ? 35 : 97) * all / 100);
}

TEST_P(WatchedRounds, ShowTheOthersAndNoButtons) {
    TournamentGame game({"-tournamentdrop"});
    Photographer photographer;
    // A copy of the function in place, so the replacement can call it without calling itself.
    const auto start = game.Lead().StartRound;
    game.Lead().StartRound = [&](GameModeKind drawn, bool playerPlays) {
        const int number = game.Flow().Current()->RoundNumber();
        // The first round keeps the game that was drawn.
        return start(number == 2 ? GetParam().first : number == 3 ? GetParam().second : drawn, playerPlays);
    };
    ASSERT_TRUE(game.ReachState(TournamentState::PlayerOut));
    for (int round = 2; round <= 3; ++round) {
        ASSERT_TRUE(game.ReachState(TournamentState::Round));
        Watch(game, photographer);
        // Without waiting for the standings, the next pass could find the same round still on.
        ASSERT_TRUE(game.ReachState(TournamentState::Standings));
    }
}

// Each pair holds the games of rounds two and three. The first ones differ, because they name the
// tests and names must be unique.
INSTANTIATE_TEST_SUITE_P(Games, WatchedRounds,
                         testing::Values(std::pair(DropGrab, Sumo), std::pair(Race, HexFall),
                                         std::pair(HotPotato, KingOfHill), std::pair(KingOfHill, Sumo),
                                         std::pair(HexFall, KingOfHill)),
                         [](const auto& games) { return ModeCatalog::Of(games.param.first).Name; });
} // namespace
