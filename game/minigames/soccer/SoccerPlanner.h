#pragma once

#include "game/core/Minigame.h"

class SoccerGame;

// Steers a soccer bot. The bot nearest to the ball gets behind it and pushes, the next one supports it, and the others
// defend. The fourth player of a team keeps the goal.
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
    float aimY = 0;     // where the bot wants to hit the other team's goal
    float aimTimer = 0; // seconds until the bot chooses another aim
    Vec2 ballRest{0.0f};
    float restTime = 0; // seconds for which the ball has been lying there
};
