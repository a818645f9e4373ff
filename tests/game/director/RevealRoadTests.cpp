/*
 * Checks the two ways out of a hatch reveal, with a counter in its callback to tell a finished
 * reveal from one that was cut short.
 */
#include "engine/render/Camera.h"
#include "game/menu/MainMenu.h"
#include "game/player/ModeCatalog.h"
#include "game/screens/reveals/HatchSequence.h"
#include "game/ui/UiPopup.h"
#include "tests/game/support/RunningGame.h"

#include <gtest/gtest.h>

// An egg hatches over the home screen. The back key steps through it, and a starting match closes it.
TEST(RevealRoad, BackKeyAndMatchesEndIt) {
    RunningGame game({}, RunningGame::Beginning::Menu);
    const EggDef& egg = *NorbleClasses::FindEgg("common");
    int done = 0;
    const auto hatch = [&] {
        HatchSequence::Play(*NorbleCollection::HatchFree(&egg), {}, [&](const HatchResult&) { ++done; });
        game.Screen.Frame(60);
    };
    hatch();
    // Four strikes lead to the result and leave it standing. Only the fifth, below, closes the
    // reveal and runs the callback.
    for (int strike = 0; strike < 4; ++strike) {
        game.Screen.Strike(Key::Escape);
        game.Screen.Frame(40);
    }
    ASSERT_TRUE(NorbleReveal::Current());
    EXPECT_TRUE(NorbleReveal::Current()->ShowingResult());
    game.Screen.Strike(Key::Escape);
    game.Screen.Frame(40);
    EXPECT_FALSE(NorbleReveal::Current());
    EXPECT_FALSE(UiPopups::AnyOpen());
    EXPECT_EQ(done, 1);

    hatch();
    game.Director().Matches().StartMatch(ModeCatalog::Modes().front());
    EXPECT_FALSE(NorbleReveal::Current());
    // The reveal goes away at once when the match starts, and a main camera must still be there.
    EXPECT_TRUE(Camera::Main());
    EXPECT_TRUE(game.RunUntil([&] { return game.Director().CurrentFlow() == GameBootstrap::Flow::Match; }));
    // Still 1, because a reveal that a match closes does not call back.
    EXPECT_EQ(done, 1);
}
