#pragma once

#include "engine/base/Math.h"
#include "engine/scene/Component.h"
#include "game/scene/LobbyShot.h"

class CameraRig;
class NorbleWorld;

// The island behind the menu.
class LobbyStage final : public Component {
public:
    static LobbyStage& Create(SceneObject& parent, NorbleWorld& world, CameraRig& rig);

    void SetShot(LobbyShot newShot, bool instant);
    void SetHomeBand(float /*bottom*/, float /*top*/) {}
    void OnTap(Vec2 /*pixel*/) {}
    void OnDrag(float /*pixels*/) {}
    void OnDragEnd() {}
    void RefreshLook() {}
    void EndPreview() {}
    void Celebrate(float /*seconds*/) {}
    void SetPartyMode(bool /*on*/) {}
    void Confetti() {}
    void Tick(float /*dt*/) {}

private:
    CameraRig* rig = nullptr;
};
