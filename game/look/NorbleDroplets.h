#pragma once

#include "engine/base/Math.h"
#include "engine/base/Ref.h"

#include <vector>

class Material;
class MeshRenderer;
class SceneObject;

// Drops of jelly that splash off a creature. They fly, bounce, crawl back and merge with it. Until then, the creature
// is smaller.
class NorbleDroplets {
public:
    static constexpr std::size_t MaxDrops = 16;

    NorbleDroplets(SceneObject& parent, Material& material);

    // The drop returns after a delay in seconds, and brings back its share of the body's volume. Does nothing if there
    // are too many drops already.
    void Spawn(Vec3 position, Vec3 velocity, float size, float returnDelay, float share);
    void Tick(float dt, Vec3 center, float bodyRadius);
    void SetSortingOrder(int order);
    void Clear();
    float OutstandingVolume() const { return outstandingVolume; }

private:
    struct Drop {
        Ref<MeshRenderer> Look;
        Vec3 Place, Velocity;
        float Size, Age, ReturnDelay, Share;
        bool IsOut;
    };
    static void Show(Drop& drop);
    static void Merge(Drop& drop);

    Ref<SceneObject> parent;
    Ref<Material> material;
    std::vector<Drop> drops;
    int sortingOrder = 1001;
    float outstandingVolume = 0;
};
