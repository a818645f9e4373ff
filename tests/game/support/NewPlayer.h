#pragma once

#include "tests/game/support/RunningGame.h"

#include <initializer_list>
#include <string_view>

class SceneObject;

// Somebody who starts the game for the first time and has one finger. He presses what lies on top: in a popup, on a
// page, on the home screen.
class NewPlayer {
public:
    explicit NewPlayer(std::vector<std::string> options = {"-offline", "-mockworld", "-fastmock"})
        : Game(std::move(options), RunningGame::Beginning::Launch) {}

    void EnterMenu(std::string_view name = {}); // with the name that the game suggests, or one that he types
    void Tap(std::string_view name) { Tap({name}); }
    void Tap(std::initializer_list<std::string_view> way); // from an object to one within
    void Type(std::initializer_list<std::string_view> way, std::string_view text);

    static SceneObject& Find(std::initializer_list<std::string_view> way);
    static bool Sees(std::string_view name); // somewhere on top
    bool Shows(std::string_view popup);      // sooner or later

    // Pretended players go by the calendar: here a second passes with every frame.
    bool Wait(const std::function<bool()>& condition);

    RunningGame Game;
};
