#pragma once

#include "game/scene/ArenaLook.h"

class Pushable;

// What one sees of the playground: a floor of tiles and soft walls.
class PlaygroundYard final : public ArenaLook {
public:
    PlaygroundYard();

    void AddBall(const Pushable& prop, Color a, Color b);

private:
    void BuildFloor();
    void BuildWalls();
};
