#pragma once

#include "game/core/Minigame.h"

class HexFallGame;

// Steers a bot: it keeps moving toward sound stones and away from other creatures.
class HexFallPlanner final : public IBotPlanner {
public:
    explicit HexFallPlanner(const HexFallGame& played);

    void Think(BotBrain& bot) override;
    void Steer(BotBrain& bot, float dt) override;

private:
    bool Shove(BotBrain& bot) const;
    Vec2 SoundMiddle() const;
    float Rate(const BotBrain& bot, Vec2 direction, Vec2 toMiddle) const;

    const HexFallGame* game;
    Vec2 heading;
};
