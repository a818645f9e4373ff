/*
 * Starts the whole game in tournament mode and gives tests short ways to move through it. Tests
 * wait with ReachState or ReachPodium, press buttons by name, and read the director's steps from
 * Steps.
 */
#pragma once

#include "engine/scene/Scene.h"
#include "game/director/TournamentFlow.h"
#include "game/hud/tournament/Tournament.h"
#include "game/hud/tournament/TournamentDirector.h"
#include "game/ui/UiButton.h"
#include "tests/game/support/RunningGame.h"

#include <algorithm>
#include <gtest/gtest.h>

// The whole game in a tournament, where a bot steers for the player.
struct TournamentGame : RunningGame {
    explicit TournamentGame(std::vector<std::string> options = {}) : RunningGame(With(std::move(options))) {
        Steps.clear();
        // Holds this object's address, so the game must stay where it was built. Steps taken while
        // the base was starting are not recorded.
        Lead().Trace = [this](const std::string& step) { Steps.push_back(step); };
    }
    // Static, because it runs before the base class exists.
    static std::vector<std::string> With(std::vector<std::string> options) {
        options.insert(options.end(), {"-norbleshotmode", "tournament", "-autoplay"});
        return options;
    }

    TournamentFlow& Flow() { return Director().Matches().Tournament(); }
    TournamentDirector& Lead() { return *Flow().Lead(); }
    bool ReachState(TournamentState state) {
        return RunUntil([&] { return Lead().State() == state; }, 400);
    }
    bool ReachPodium() {
        return RunUntil([&] { return Flow().Screen() != nullptr; }, 1200);
    }
    // Clicks a button, found by the names of its canvas and itself.
    void Press(const char* canvas, const char* button) {
        // Nothing is checked for null, so the canvas and button must already be there.
        Scene::Find(canvas)->FindDeep(button)->Get<UiButton>()->Click();
    }

    // Sorted places must be exactly 1 to 8, so a shared or missing place fails.
    void ExpectAllPlaces() {
        std::vector<int> places;
        for (const TournamentEntry& entry : Flow().Current()->Entries()) places.push_back(entry.Placement);
        std::ranges::sort(places);
        EXPECT_EQ(places, (std::vector{1, 2, 3, 4, 5, 6, 7, 8}));
    }

    std::vector<std::string> Steps;
};
