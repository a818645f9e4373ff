#pragma once

#include "engine/base/Ref.h"
#include "engine/base/Task.h"

#include <functional>
#include <string>
#include <string_view>
#include <vector>

class BootScreen;
class GameBootstrap;

// From the launch of the program to the first thing that one can play: for players the menu, which comes in small steps
// behind the launch screen, else a match at once. A server has neither.
class BootSequence : public Tasks::Host {
public:
    explicit BootSequence(GameBootstrap& director) : director(director) {}
    void Begin();

private:
    Task<> BootRoutine();
    Task<> OpenMenu();
    Task<> OpenMatch();
    void OpenServer();

    // There is a picture after each of its works, so that none waits long.
    Task<> Step(std::string_view key, float progress, std::vector<std::function<void()>> works);
    Task<> BuildWorld();
    void BuildMenu();
    void BuildHud();
    void TakeControls();

    Task<> WaitForSound(Task<> sound);
    Task<> WaitForOthers(Task<> answer); // online
    Task<> MeetPlayer(std::string returningName);
    void ShowMenu();
    Task<> Welcome(bool isNew);

    GameBootstrap& director;
    Ref<BootScreen> screen; // until the menu is in sight; none in runs that take pictures of something else
};
