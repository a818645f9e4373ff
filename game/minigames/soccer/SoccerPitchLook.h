#pragma once

#include "game/scene/ArenaLook.h"

#include <array>

class NorbleWorld;
class Pushable;

// What one sees of the football island: turf, boards, goals and flags.
class SoccerPitchLook final : public ArenaLook {
public:
    SoccerPitchLook(const Pushable& ball, const NorbleWorld& world);

    void LateUpdate() override;

private:
    // The net of one goal. It swings when the ball flies into it, and turns clear while a creature is in the goal,
    // which would be hard to see behind it.
    struct Net {
        float End; // -1 or 1: the side of the pitch
        Ref<MeshRenderer> Strands;
        Ref<Material> ClearLook;
        float Clear = 0; // 0 to 1
        float Swing = 0; // seconds since the ball came in
    };

    void BuildIsland();
    void BuildBoards();
    Net BuildNet(float end);
    bool IsInGoal(float end) const; // any creature
    void MoveNet(Net& net, float dt) const;

    const Pushable& ball;
    const NorbleWorld& world;
    std::array<Net, 2> nets;
};
