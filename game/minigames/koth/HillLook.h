#pragma once

#include "game/scene/ArenaLook.h"

class KingHillGame;

// Draws the island, and the glowing circle with the crown above it.
class HillLook final : public ArenaLook {
public:
    explicit HillLook(const KingHillGame& game);

    void LateUpdate() override;

private:
    void BuildIsland();
    void BuildSpotMarks();
    void BuildZone();
    void BuildNextSpot();
    Color ZoneColor(float clock) const;

    const KingHillGame& game;
    Ref<SceneObject> zone, beam, glow, crown, next;
    Ref<Material> ringLook, glowLook, beamLook, nextLook;
};
