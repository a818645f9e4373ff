#include "engine/render/Drawable.h"
#include "engine/scene/Scene.h"
#include "game/player/ModeCatalog.h"
#include "tests/game/support/RunningGame.h"

#include <gtest/gtest.h>
#include <malloc.h>

namespace {
int CountBelow(const SceneObject& object) {
    int count = 1;
    for (int child = 0; child < object.ChildCount(); ++child) count += CountBelow(object.Child(child));
    return count;
}

struct Held {
    int Objects;
    std::size_t Drawables, Bytes;
};

Held Now(const RunningGame& game) {
    const struct mallinfo2 memory = mallinfo2(); // meshes, pictures and what they are drawn with are most of it
    return {CountBelow(game.Director().Object()), Drawable::All().size(), memory.uordblks + memory.hblkhd};
}

TEST(Match, LeavesNothingBehindWhenAnotherOneBegins) {
    RunningGame game;
    std::vector<const ModeDef*> modes;
    for (const ModeDef& mode : ModeCatalog::Modes())
        if (mode.Available && mode.Kind != GameModeKind::Tournament) modes.push_back(&mode);
    ASSERT_EQ(modes.size(), 8u);
    int changes = 0;
    const auto changeUntil = [&](int wanted) {
        for (; changes < wanted; ++changes) {
            game.Director().Matches().StartGameMode(*modes[static_cast<std::size_t>(changes) % modes.size()]);
            game.Screen.Frame(5);
            game.Director().Matches().Restart();
            game.Screen.Frame(5);
        }
        return Now(game);
    };
    const Held ten = changeUntil(10), fifty = changeUntil(50); // the same mode is on
    EXPECT_EQ(fifty.Objects, ten.Objects);
    EXPECT_EQ(fifty.Drawables, ten.Drawables);
    EXPECT_LT(fifty.Bytes, ten.Bytes + 400'000) << "an island alone takes more";
}
} // namespace
