#pragma once

#include "engine/render/Drawable.h"
#include "game/minigames/sumo/SumoArena.h"

#include <memory>
#include <vector>

// Draws the round island: its rings with their stones and plants, their warnings and their fall.
class SumoArenaLook final : public Component {
public:
    explicit SumoArenaLook(const SumoArena& arena);
    ~SumoArenaLook() override;

    void LateUpdate() override;

private:
    // One ring. Its root object shakes, falls and shrinks.
    struct Ring {
        Ref<SceneObject> Root;
        Ref<MeshRenderer> Stone;
        std::vector<Ref<MeshRenderer>> Props;
        Vec3 TiltAxis{0.0f}; // axis around which the ring tilts while falling; zero while it stands
    };
    // Parts of a ring's mesh. Walls hidden by a neighbouring ring are not drawn.
    enum Part { Top, OuterWall, InnerWall };

    void BuildRing(int number);
    void BuildShore();
    void Animate(int number, float clock);
    void Tint(Ring& ring, Color tint, Color glow);
    Mesh& Keep(std::unique_ptr<Mesh> mesh);

    const SumoArena& arena;
    std::vector<std::unique_ptr<Mesh>> meshes;
    std::unique_ptr<Material> top, wall;
    std::vector<Ring> rings;
};
