#include "game/scene/LobbyStage.h"

#include "engine/scene/SceneObject.h"
#include "game/scene/CameraRig.h"

LobbyStage& LobbyStage::Create(SceneObject& parent, NorbleWorld&, CameraRig& rig) {
    LobbyStage& stage = SceneObject::Create("Mode_Lobby", &parent).Add<LobbyStage>();
    stage.rig = &rig;
    stage.SetShot(LobbyShot::Home, true);
    return stage;
}

void LobbyStage::SetShot(LobbyShot, bool instant) { rig->Shot({0, 1, 0}, 16, 24, 0, 36, instant); }
