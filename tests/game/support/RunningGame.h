#pragma once

#include "engine/render/Renderer.h"
#include "game/core/NorbleBody.h"
#include "game/core/Match.h"
#include "game/core/RoundManager.h"
#include "game/director/GameBootstrap.h"
#include "game/director/MatchFlow.h"
#include "tests/support/TemporaryFolder.h"
#include "tests/support/TouchScreen.h"

#include <memory>
#include <string>
#include <vector>

// The whole game as the program starts it, with a new player, stepped by hand until a match counts down.
// It draws nothing, but counts what it would draw.
class RunningGame {
public:
    explicit RunningGame(std::vector<std::string> options = {});

    GameBootstrap& Director() const { return *GameBootstrap::Instance(); }
    RoundManager& Round() const { return *Director().Round(); }
    NorbleBody& Player() const { return *Director().Player(); }
    // False when the phase did not come within so many seconds of play.
    bool PlayUntil(RoundPhase phase, float most = 200);

private:
    TemporaryFolder folder;
    std::unique_ptr<Renderer> renderer;

public:
    TouchScreen Screen;
};
