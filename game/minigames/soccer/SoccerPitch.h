#pragma once

#include "engine/base/Color.h"
#include "engine/base/Math.h"
#include "engine/scene/Component.h"
#include "game/core/Obstacle.h"

#include <array>
#include <memory>
#include <vector>

class NorbleWorld;

// A walled field around the middle of the world with a goal at each end. Blue plays from -x to +x.
class SoccerPitch final : public Component {
public:
    static constexpr Color Blue{0.25f, 0.55f, 1}, Red{1, 0.3f, 0.32f};
    static constexpr Vec2 Half{10, 6}; // of the field inside the boards
    static constexpr float GoalHalf = 2.2f, GoalDepth = 1.7f;
    static constexpr float WallThickness = 0.6f;
    static constexpr Vec2 IslandHalf{Half.x + GoalDepth + 1.6f, Half.y + 1.9f};
    static constexpr float IslandCorner = 1.8f;

    SoccerPitch();

    // Closes the field all round: a ball gets out into the goals only.
    void AddColliders(NorbleWorld& world) const;

private:
    std::vector<std::unique_ptr<Obstacle>> solids; // posts, and the slants that keep balls out of the corners
};
