#pragma once

#include "engine/render/Renderer.h"
#include "game/core/Match.h"
#include "game/core/NorbleBody.h"
#include "game/core/RoundManager.h"
#include "game/director/GameBootstrap.h"
#include "game/director/MatchFlow.h"
#include "tests/support/TemporaryFolder.h"
#include "tests/support/TouchScreen.h"

#include <functional>
#include <memory>
#include <string>
#include <vector>

class BootScreen;

// The whole game as the program starts it, with a new player, stepped by hand until a match counts down, or through the
// launch screen until it stands on the home screen.
// It draws nothing, but counts what it would draw.
class RunningGame {
public:
    enum class Beginning { Match, Menu, Launch }; // the last one stops at the first frame
    explicit RunningGame(std::vector<std::string> options = {}, Beginning beginning = Beginning::Match);

    GameBootstrap& Director() const { return *GameBootstrap::Instance(); }
    RoundManager& Round() const { return *Director().Round(); }
    NorbleBody& Player() const { return *Director().Player(); }
    static BootScreen* Launch(); // none once the game is in sight
    static int CountObjects();   // in the whole scene
    // False when the phase did not come within so many seconds of play.
    bool PlayUntil(RoundPhase phase, float most = 200);
    // False when it did not come true within so many seconds.
    bool RunUntil(const std::function<bool()>& condition, float most = 20);

private:
    TemporaryFolder folder;
    std::unique_ptr<Renderer> renderer;

public:
    TouchScreen Screen;
};
