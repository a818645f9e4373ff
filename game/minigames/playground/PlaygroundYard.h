#pragma once

#include "game/scene/ArenaLook.h"

class Pushable;

// Draws the playground: a tiled floor and soft walls.
class PlaygroundYard final : public ArenaLook {
public:
    PlaygroundYard();

    void AddBall(const Pushable& prop, Color a, Color b);

private:
    void BuildFloor();
    void BuildWalls();
};
