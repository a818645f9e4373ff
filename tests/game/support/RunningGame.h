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

// The whole game with a new player, started as the program starts it. The constructor steps frames until a match counts
// down, or until the home screen is open. Nothing is drawn, but draw calls are counted.
class RunningGame {
public:
    enum class Beginning { Match, Menu, Launch }; // Launch stops at the first frame
    explicit RunningGame(std::vector<std::string> options = {}, Beginning beginning = Beginning::Match);

    GameBootstrap& Director() const { return *GameBootstrap::Instance(); }
    RoundManager& Round() const { return *Director().Round(); }
    NorbleBody& Player() const { return *Director().Player(); }
    static BootScreen* Launch(); // the launch screen, or null once it is gone
    static int CountObjects();   // all objects in the scene
    // Plays until the round reaches this phase. Returns false when that takes too many seconds.
    bool PlayUntil(RoundPhase phase, float most = 200);
    // Steps frames until the condition holds. Returns false when that takes too many seconds.
    bool RunUntil(const std::function<bool()>& condition, float most = 20);

private:
    TemporaryFolder folder;
    std::unique_ptr<Renderer> renderer;

public:
    TouchScreen Screen;
};
