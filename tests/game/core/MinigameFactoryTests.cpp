#include "engine/base/Statics.h"
#include "engine/scene/SceneObject.h"
#include "game/core/Minigame.h"

#include <gtest/gtest.h>

TEST(MinigameFactory, TellsTheKindOfEveryGameItMakes) {
    using enum GameModeKind;
    for (const GameModeKind kind : {Sumo, DropGrab, Race, HotPotato, KingOfHill, HexFall, Soccer})
        EXPECT_EQ(MinigameFactory::KindOf(MinigameFactory::Create(kind, SceneObject::Create("Mode"))), kind);
    Statics::ResetAll();
}
