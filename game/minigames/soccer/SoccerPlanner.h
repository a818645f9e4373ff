#pragma once

#include "game/core/Minigame.h"

class SoccerGame;

// The one nearest to the ball gets behind it and pushes, one supports him, the rest cover; the last one keeps the goal.
class SoccerPlanner final : public IBotPlanner {
public:
    explicit SoccerPlanner(SoccerGame& played) : game(&played) {}

    void Think(BotBrain& bot) override;
    void Steer(BotBrain& bot, float dt) override;

private:
    void KeepGoal(BotBrain& bot, Vec2 ownGoal) const;
    void Strike(BotBrain& bot, Vec2 goal) const;
    int NearerMates(const BotBrain& bot) const;

    SoccerGame* game;
    float aimY = 0;     // where in the other goal it wants the ball
    float aimTimer = 0; // until it wants it elsewhere
    Vec2 ballRest{0.0f};
    float restTime = 0; // seconds for which the ball has been lying there
};
