#pragma once

#include "engine/base/Color.h"
#include "engine/scene/Component.h"
#include "game/scene/MeshBuilder.h"

#include <memory>
#include <vector>

// A flat ring on ground or water that runs from one radius to another while it gets thinner and fades. Then it destroys
// its object. It can throw dots ahead of itself.
class RingEffect final : public Component {
public:
    // Life in seconds; order is the sorting order. Does nothing before FxKit::Init.
    static void Spawn(Vec3 position, float startRadius, float endRadius, float thickness, float life, Color color,
                      int dots, int order);
    static void ClearAll();

    RingEffect();
    ~RingEffect() override;

    void Init(float from, float to, float width, float duration, Color tint, int dots, int order);
    void Update() override;

private:
    struct Dot {
        Vec2 Way;
        float Distance;
    };
    void Rebuild(float share);

    std::unique_ptr<Mesh> mesh;
    MeshBuilder builder;
    std::vector<Dot> dots;
    float age = 0, life = 0, startRadius = 0, endRadius = 0, thickness = 0;
    Color color;
};
