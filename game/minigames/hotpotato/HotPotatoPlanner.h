#pragma once

#include "game/core/Minigame.h"

class HotPotatoGame;

// Hunts for someone to take the bomb, and keeps away from whoever has one.
class HotPotatoPlanner final : public IBotPlanner {
public:
    explicit HotPotatoPlanner(const HotPotatoGame& played);

    void Think(BotBrain& bot) override;
    void Steer(BotBrain&, float) override {}

private:
    void Chase(BotBrain& bot) const;
    void Flee(BotBrain& bot);
    void Wander(BotBrain& bot);
    NorbleBody* PickVictim(const BotBrain& bot) const;
    static Vec2 AwayFromWalls(Vec2 position);

    const HotPotatoGame* game;
    Vec2 wander;
};
