#pragma once

#include "engine/base/Task.h"

class GameBootstrap;

// From the launch of the program to the first thing that one can play.
class BootSequence {
public:
    explicit BootSequence(GameBootstrap& director) : director(director) {}
    void Begin();

private:
    Task<> BootRoutine();
    void BuildWorld();
    void BuildUi();

    GameBootstrap& director;
};
