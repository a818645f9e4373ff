#pragma once

#include "game/core/Minigame.h"
#include "game/minigames/drops/DropField.h"

class DropGrabGame;

// Steers a bot: it fetches drops, near and golden ones first, and attacks creatures that carry many.
class DropGrabPlanner final : public IBotPlanner {
public:
    explicit DropGrabPlanner(DropGrabGame& played) : game(&played) {}

    void Think(BotBrain& bot) override;
    void Steer(BotBrain& bot, float dt) override;

private:
    NorbleBody* RichRival(const BotBrain& bot) const;
    const DropField::Drop* PickDrop(const BotBrain& bot) const;

    DropGrabGame* game;
    const DropField::Drop* target = nullptr; // stays valid: the field never frees or moves a drop
};
