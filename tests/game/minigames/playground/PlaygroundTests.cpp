/*
 * Checks that the practice yard has its walls, balls and spawn places, and that neither the player
 * nor the balls can leave it after many hard dashes and pushes.
 */
#include "game/core/Pushable.h"
#include "game/minigames/playground/PlaygroundMode.h"
#include "game/scene/CameraRig.h"
#include "tests/game/support/Arena.h"

#include <gtest/gtest.h>

namespace {
TEST(Playground, KeepsEverythingInItsYard) {
    Arena arena;
    CameraRig rig;
    PlaygroundMode& yard = SceneObject::Create("Mode").Add<PlaygroundMode>();
    yard.Init(arena.World, rig);
    ASSERT_EQ(arena.World.Walls.size(), 7u);
    ASSERT_EQ(arena.World.Pushables.size(), 4u);
    EXPECT_EQ(arena.World.Pushables[2]->Position, Vec2(6.5f, 2.8f));
    // There are three places, so index 3 starts again at the first.
    EXPECT_EQ(PlaygroundMode::GetPassiveSpawn(3), PlaygroundMode::GetPassiveSpawn(0));

    NorbleBody& player = arena.Spawn(PlaygroundMode::PlayerSpawn);
    for (int angle = 0; angle < 40; ++angle) { // dashes into everything in the yard
        // Steps of 2.4 radians spread the dashes over all directions.
        player.TryDash({std::cos(static_cast<float>(angle) * 2.4f), std::sin(static_cast<float>(angle) * 2.4f)});
        // Drives each ball away from the player, harder the farther it is.
        for (Pushable* ball : arena.World.Pushables) ball->Velocity += (ball->Position - player.Position) * 3.0f;
        arena.Run(1.2f);
    }
    EXPECT_TRUE(PlaygroundMode::Area.Contains(player.Position));
    for (const Pushable* ball : arena.World.Pushables) EXPECT_TRUE(PlaygroundMode::Area.Contains(ball->Position));
}
} // namespace
