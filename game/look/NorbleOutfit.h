#pragma once

#include "engine/base/Math.h"
#include "engine/base/Ref.h"
#include "game/player/cosmetics/CosmeticCatalog.h"

class Material;
class NorbleFace;
class NorbleRenderer;
class SceneObject;

// A creature's hat and accessory. The hat is attached to the top of the jelly by a stiff spring, can be thrown into the
// air, and turns with the face. The accessory lies on the face.
class NorbleOutfit {
public:
    explicit NorbleOutfit(SceneObject& visualRoot);

    const CosmeticLook& Look() const { return look; }
    // Rebuilds only the items that changed.
    void Set(const CosmeticLook& newLook, NorbleFace& face, Material& body);
    void Pop(float strength); // throws the hat up
    void Kick(Vec3 velocity) { springSpeed += velocity; }
    void Settle(); // stops all movement of the hat
    void Tick(float dt, const NorbleRenderer& owner, const NorbleFace& face);

    // How far the hat rises above the top of a creature with radius 1.
    float HatHeight = 0;

private:
    void BuildHat();
    void BuildAccessory();
    Vec3 Swing(float dt, const NorbleRenderer& owner); // returns how far the hat lags behind
    void Fly(float dt);
    void PlaceHat(const NorbleRenderer& owner, const NorbleFace& face, Vec3 lag);
    void MovePart(float dt, const NorbleRenderer& owner, Vec3 lag);
    void PlaceAccessory(const NorbleRenderer& owner, const NorbleFace& face);

    Ref<SceneObject> root, hat, part, accessory;
    CosmeticLook look;
    const CosmeticDef *hatItem = nullptr, *accessoryItem = nullptr;

    Vec3 springPlace{0.0f}, springSpeed{0.0f}; // position and speed of the hat's spring, in world space
    bool isSettled = false;                    // false until the spring has its start position
    float popHeight = 0, popSpeed = 0, popTurn = 0, popTurnSpeed = 0;
    Vec2 partSway{0.0f}, partSwaySpeed{0.0f}; // swing of the hat's moving part, in degrees
    float partTurn = 0;                       // rotation of the hat's moving part, in degrees
    float clock = 0, phase;
};
