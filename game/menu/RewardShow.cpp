#include "game/menu/RewardShow.h"

#include "engine/scene/SceneObject.h"
#include "game/menu/MainMenu.h"

RewardShow& RewardShow::Begin(MainMenu& menu, std::shared_ptr<MatchReward>) {
    return menu.Object().Add<RewardShow>();
}

void RewardShow::End() { running = false; }
