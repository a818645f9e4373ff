#pragma once

#include "game/core/Minigame.h"

class KingHillGame;

// Steers a bot: it moves into the glowing circle and pushes out whoever stands there.
class KingHillPlanner final : public IBotPlanner {
public:
    explicit KingHillPlanner(const KingHillGame& played) : game(&played) {}

    void Think(BotBrain& bot) override;
    void Steer(BotBrain&, float) override {}

private:
    static NorbleBody* RivalAt(const BotBrain& bot, Vec2 hill);
    static void HoldHill(BotBrain& bot, Vec2 hill);
    static void PushOut(BotBrain& bot, Vec2 hill, NorbleBody& rival, bool threatened);

    const KingHillGame* game;
};
