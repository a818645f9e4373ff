#pragma once

#include "engine/base/Color.h"
#include "engine/base/Math.h"
#include "engine/scene/Component.h"
#include "game/core/Obstacle.h"

#include <array>
#include <memory>
#include <vector>

class NorbleWorld;

// A walled football field around the world's origin, with a goal at each end. The blue team attacks toward +x.
class SoccerPitch final : public Component {
public:
    static constexpr Color Blue{0.25f, 0.55f, 1}, Red{1, 0.3f, 0.32f};
    static constexpr Vec2 Half{10, 6}; // half the size of the field inside the boards
    static constexpr float GoalHalf = 2.2f, GoalDepth = 1.7f;
    static constexpr float WallThickness = 0.6f;
    static constexpr Vec2 IslandHalf{Half.x + GoalDepth + 1.6f, Half.y + 1.9f};
    static constexpr float IslandCorner = 1.8f;

    SoccerPitch();

    // Adds walls all around the field, so that the ball can leave it only into the goals.
    void AddColliders(NorbleWorld& world) const;

private:
    // The obstacles: goal posts, and slanted walls that keep the ball out of the corners.
    std::vector<std::unique_ptr<Obstacle>> solids;
};
