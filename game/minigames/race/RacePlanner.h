#pragma once

#include "game/core/Minigame.h"

class RaceGame;
class RaceTrack;

// Steers a bot along the race course. Each section has its own way through.
class RacePlanner final : public IBotPlanner {
public:
    explicit RacePlanner(RaceGame& raced);

    void Think(BotBrain& bot) override;
    void Steer(BotBrain&, float) override {}

private:
    void LeaveStart(BotBrain& bot) const;
    void PassSweeper(BotBrain& bot) const;
    void PassBumpers(BotBrain& bot) const;
    void PassPlanks(BotBrain& bot);
    void PassGates(BotBrain& bot) const;
    void PassBoulders(BotBrain& bot) const;

    RaceGame* game;
    const RaceTrack* track;
    float laneBias; // side that the bot prefers at the start, -1 to 1
    int plank = -1; // index of the bridge that the bot has chosen; -1 for none yet
    Vec2 park;      // where the bot waits behind the finish line
};
