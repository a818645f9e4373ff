#pragma once

#include "game/scene/ArenaLook.h"

class Pushable;

// What one sees of the football island: turf, boards, goals and flags.
class SoccerPitchLook final : public ArenaLook {
public:
    explicit SoccerPitchLook(const Pushable& ball);

private:
    void BuildIsland();
    void BuildBoards();
};
