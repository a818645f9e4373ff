/*
 * Changes modes again and again in one running game, and watches quiet play frame by frame, to
 * find memory and objects that pile up. Growth is measured between two points with the same mode
 * running, so the size of a mode itself cancels out.
 */
#include "engine/base/HeapCounter.h"
#include "engine/render/Drawable.h"
#include "engine/scene/Scene.h"
#include "game/player/ModeCatalog.h"
#include "tests/game/support/RunningGame.h"

#include <gtest/gtest.h>
#include <malloc.h>

namespace {
struct Held {
    int Objects;
    std::size_t Drawables, Bytes;
};

Held Now() {
    const struct mallinfo2 memory = mallinfo2(); // counts all memory; most of it belongs to meshes and textures
    return {RunningGame::CountObjects(), Drawable::All().size(), memory.uordblks + memory.hblkhd};
}

TEST(Match, LeavesNothingBehindWhenAnotherOneBegins) {
    RunningGame game;
    std::vector<const ModeDef*> modes;
    for (const ModeDef& mode : ModeCatalog::Modes())
        if (mode.Available && mode.Kind != GameModeKind::Tournament) modes.push_back(&mode);
    ASSERT_EQ(modes.size(), 8u);
    int changes = 0;
    // The counter lives outside, so the second call goes on from 10 to 50. Each change builds the
    // mode twice, by a start and a restart.
    const auto changeUntil = [&](int wanted) {
        for (; changes < wanted; ++changes) {
            game.Director().Matches().StartGameMode(*modes[static_cast<std::size_t>(changes) % modes.size()]);
            game.Screen.Frame(5);
            game.Director().Matches().Restart();
            game.Screen.Frame(5);
        }
        return Now();
    };
    // With eight modes, the last changes have the numbers 9 and 49, and both leave a remainder of
    // 1.
    const Held ten = changeUntil(10), fifty = changeUntil(50); // both times the same mode is running
    EXPECT_LE(fifty.Objects, ten.Objects + 3);                 // a few short-lived effects
    EXPECT_LE(fifty.Drawables, ten.Drawables + 3);
    EXPECT_LT(fifty.Bytes, ten.Bytes + 400'000) << "an island alone takes more";
}

TEST(Match, NoModeTakesMemoryInEveryFrame) {
    for (const ModeDef& mode : ModeCatalog::Modes()) {
        if (!mode.Available || mode.Kind == GameModeKind::Tournament) continue;
        SCOPED_TRACE(mode.Id);
        RunningGame game({"-norbleshotmode", std::string(mode.Id)});
        game.Screen.Frame(5 * 60);
        // A single frame without new memory brings this to 0, so only a mode that allocates in all
        // 180 frames fails.
        std::int64_t least = 1000;
        for (int frame = 0; frame < 3 * 60; ++frame) {
            const std::int64_t before = HeapCounter::Total();
            game.Screen.Frame();
            least = std::min(least, HeapCounter::Total() - before);
        }
        EXPECT_EQ(least, 0);
    }
}
} // namespace
