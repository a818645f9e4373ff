#pragma once

#include "game/scene/ArenaLook.h"

class HotPotatoGame;

// Draws the beach: sand inside a rope fence, rocks, palms, and the lit bombs.
class HotPotatoBeach final : public ArenaLook {
public:
    explicit HotPotatoBeach(const HotPotatoGame& game);

    void LateUpdate() override;

private:
    void BuildIsland();
    MeshRenderer& BombAt(std::size_t index);

    const HotPotatoGame& game;
    Mesh& bombMesh;
    std::vector<Ref<MeshRenderer>> bombs; // in the order of the game's bombs
};
