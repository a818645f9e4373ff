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
        float Yaw;       // the stone's rotation around its vertical axis, in degrees
        Vec3 Tilt{0.0f}; // axis around which the stone tilts while it sinks; zero before it sinks
    };

    void BuildTiles();
    void BuildShore();
    void Pose(Shown& shown, const HexTile& tile, float clock, float phase);
    void Paint(Shown& shown, const HexTile& tile, float clock);

    const HexTiles& tiles;
    std::vector<Shown> stones; // the drawn stones, in the order of the game's tiles
    Ref<Material> whole, cracked, weak;
    Mesh* hot = nullptr; // orange cap of stones that are about to sink; green or blue ones would not turn red
};
