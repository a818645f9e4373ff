#pragma once

#include "engine/base/Ref.h"
#include "engine/base/Task.h"

#include <functional>
#include <string>
#include <string_view>

class BootScreen;
class GameBootstrap;

// From the launch of the program to the first thing that one can play. Behind the launch screen all comes in small
// steps, with a picture between any two of them.
class BootSequence : public Tasks::Host {
public:
    explicit BootSequence(GameBootstrap& director) : director(director) {}
    void Begin();
    BootScreen* Screen() const { return screen.Get(); } // until it has revealed the game

private:
    Task<> BootRoutine();
    Task<> ShowSplash(std::string returningName);
    // What it does may be a list: then nothing waits for more than one of them.
    Task<> Step(std::string_view key, float progress, std::vector<std::function<void()>> works);
    Task<> WaitForSound();
    Task<> WaitForOthers(); // online
    Task<> MeetPlayer(std::string returningName);
    Task<> RevealMenu();
    Task<> Welcome(bool isNew);
    void BuildUi();

    GameBootstrap& director;
    Ref<BootScreen> screen; // none in runs that nobody watches
    Task<> sound;
};
