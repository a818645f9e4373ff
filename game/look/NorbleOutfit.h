#pragma once

#include "engine/base/Math.h"
#include "engine/base/Ref.h"
#include "game/player/cosmetics/CosmeticCatalog.h"

class Material;
class NorbleFace;
class NorbleRenderer;
class SceneObject;

// What a creature wears. Its hat hangs on a stiff spring on top of the jelly, can be thrown into the air, and faces
// where the face looks; its accessory lies on the face.
class NorbleOutfit {
public:
    explicit NorbleOutfit(SceneObject& visualRoot);

    const CosmeticLook& Look() const { return look; }
    // Builds only what differs from what is worn.
    void Set(const CosmeticLook& newLook, NorbleFace& face, Material& body);
    void Pop(float strength); // throws the hat up
    void Kick(Vec3 velocity) { springSpeed += velocity; }
    void Settle(); // the hat is at rest
    void Tick(float dt, const NorbleRenderer& owner, const NorbleFace& face);

    // How far the hat reaches above the top of a creature of radius 1.
    float HatHeight = 0;

private:
    void BuildHat();
    void BuildAccessory();
    Vec3 Swing(float dt, const NorbleRenderer& owner); // how far the hat lags behind
    void Fly(float dt);
    void PlaceHat(const NorbleRenderer& owner, const NorbleFace& face, Vec3 lag);
    void MovePart(float dt, const NorbleRenderer& owner, Vec3 lag);
    void PlaceAccessory(const NorbleRenderer& owner, const NorbleFace& face);

    Ref<SceneObject> root, hat, part, accessory;
    CosmeticLook look;
    const CosmeticDef *hatItem = nullptr, *accessoryItem = nullptr;

    Vec3 springPlace{0.0f}, springSpeed{0.0f}; // in the world
    bool isSettled = false;                    // false until the spring starts from its rest
    float popHeight = 0, popSpeed = 0, popTurn = 0, popTurnSpeed = 0;
    Vec2 partSway{0.0f}, partSwaySpeed{0.0f}; // degrees
    float partTurn = 0;                       // degrees
    float clock = 0, phase;
};
