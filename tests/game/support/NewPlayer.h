#pragma once

#include "tests/game/support/RunningGame.h"

#include <initializer_list>
#include <string_view>

class SceneObject;

// A player who starts the game for the first time and taps with one finger. Buttons are searched where the player would
// see them: in the open popup, else on the page, else on the home screen.
class NewPlayer {
public:
    explicit NewPlayer(std::vector<std::string> options = {"-offline", "-mockworld", "-fastmock"})
        : Game(std::move(options), RunningGame::Beginning::Launch) {}

    void EnterMenu(std::string_view name = {}); // types the name, or accepts the suggested one
    void Tap(std::string_view name) { Tap({name}); }
    void Tap(std::initializer_list<std::string_view> way); // each name is searched below the object before
    void Type(std::initializer_list<std::string_view> way, std::string_view text);

    static SceneObject& Find(std::initializer_list<std::string_view> way);
    static bool Sees(std::string_view name); // whether an object of this name is on the topmost screen
    bool Shows(std::string_view popup);      // waits for the popup; false on timeout

    // Simulated players act by calendar time, so every frame here takes a second.
    bool Wait(const std::function<bool()>& condition);

    RunningGame Game;
};
