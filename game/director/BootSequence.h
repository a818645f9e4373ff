#pragma once

#include "engine/base/Ref.h"
#include "engine/base/Task.h"

#include <functional>
#include <string>
#include <string_view>
#include <vector>

class BootScreen;
class GameBootstrap;

// Starts the game: behind the launch screen it builds world and menu in small steps, then shows the menu. Some
// automated runs go straight into a match. A dedicated server has neither screen nor menu.
class BootSequence : public Tasks::Host {
public:
    explicit BootSequence(GameBootstrap& director) : director(director) {}
    void Begin();

private:
    Task<> BootRoutine();
    Task<> OpenMenu();
    Task<> OpenMatch();
    void OpenServer();

    // Runs one loading step and logs how long it took. A frame is drawn after each of its `works`, so that the picture
    // never freezes for long.
    Task<> Step(std::string_view key, float progress, std::vector<std::function<void()>> works);
    Task<> BuildWorld();
    void BuildMenu();
    void BuildHud();
    void CreateControls();

    Task<> WaitForSound(Task<> sound);
    Task<> WaitForOthers(Task<> answer); // waits for the online services, but gives up after some seconds
    Task<> MeetPlayer(std::string returningName);
    void ShowMenu();
    Task<> Welcome(bool isNew);

    GameBootstrap& director;
    Ref<BootScreen> screen; // the launch screen; null once the menu is visible, and in most automated runs
};
