#pragma once

#include "game/minigames/hexfall/HexTiles.h"
#include "game/scene/ArenaLook.h"

// Draws the floor of hexagonal stones: columns in the sea with candy-coloured caps.
class HexFallBoard final : public ArenaLook {
public:
    explicit HexFallBoard(const HexTiles& tiles);

    void LateUpdate() override;

private:
    struct Shown {
        Ref<SceneObject> Root;
        Ref<MeshRenderer> Cap;
        Mesh *Solid, *Cracked, *Weak;
        float Yaw;       // degrees
        Vec3 Tilt{0.0f}; // axis around which the stone tilts while it sinks; zero before
    };

    void BuildTiles();
    void BuildShore();
    void Pose(Shown& shown, const HexTile& tile, float clock, float phase);
    void Paint(Shown& shown, const HexTile& tile, float clock);

    const HexTiles& tiles;
    std::vector<Shown> stones; // in the order of the tiles
    Ref<Material> whole, cracked, weak;
};
