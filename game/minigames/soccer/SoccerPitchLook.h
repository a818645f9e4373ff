#pragma once

#include "game/scene/ArenaLook.h"

#include <array>

class NorbleWorld;
class Pushable;

// Draws the football island: turf, boards, goals and flags.
class SoccerPitchLook final : public ArenaLook {
public:
    SoccerPitchLook(const Pushable& ball, const NorbleWorld& world);

    void LateUpdate() override;

private:
    // The net of one goal. It swings when the ball flies in. While a creature is in the goal, the net is nearly
    // transparent, because it would hide the creature.
    struct Net {
        float End; // side of the pitch: -1 or 1
        Ref<MeshRenderer> Strands;
        Ref<Material> ClearLook;
        float Clear = 0; // how transparent the net is, 0 to 1
        float Swing = 0; // seconds since the ball flew in
    };

    void BuildIsland();
    void BuildBoards();
    Net BuildNet(float end);
    bool IsInGoal(float end) const; // whether any creature is in that goal
    void MoveNet(Net& net, float dt) const;

    const Pushable& ball;
    const NorbleWorld& world;
    std::array<Net, 2> nets;
};
