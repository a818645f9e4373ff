#include "engine/scene/SceneObject.h"
#include "game/core/Minigame.h"
#include "game/minigames/DropGrabGame.h"
#include "game/minigames/SumoNorbleGame.h"

Minigame& MinigameFactory::Create(GameModeKind kind, SceneObject& root) {
    switch (kind) {
    case GameModeKind::DropGrab:
        return root.Add<DropGrabGame>();
    default:
        return root.Add<SumoNorbleGame>();
    }
}
