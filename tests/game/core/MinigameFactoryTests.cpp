#include "engine/base/Statics.h"
#include "engine/scene/SceneObject.h"
#include "game/core/Minigame.h"
#include "game/player/ModeCatalog.h"

#include <gtest/gtest.h>

// Fails when a new mode was not added to the factory.
TEST(MinigameFactory, MakesTheGameOfEveryMode) {
    for (const ModeDef& mode : ModeCatalog::Modes()) {
        if (!mode.SupportsQuickPlay()) continue;
        const Minigame& game = MinigameFactory::Create(mode.Kind, SceneObject::Create("Mode"));
        EXPECT_EQ(MinigameFactory::KindOf(game), mode.Kind);
        EXPECT_EQ(game.TitleKey(), mode.NameKey);
    }
    Statics::ResetAll();
}
