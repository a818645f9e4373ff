#pragma once

#include "game/core/Minigame.h"

class HotPotatoGame;

// Steers a bot. With a bomb, it chases others to pass the bomb on. Without one, it keeps away from the holders.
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
