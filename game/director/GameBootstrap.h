#pragma once

#include "game/director/Stage.h"

class BootSequence;
class MatchFlow;
class NetFlow;
class PrivacyFlow;

// The director: a single component that lives from launch to quit and runs every frame. Getting the player from one
// place to the next is the job of the flows it owns.
class GameBootstrap final : public Stage {
public:
    GameBootstrap();
    ~GameBootstrap() override;

    static GameBootstrap* Instance();
    // Creates the director, unless it exists.
    static void AutoBoot();

    MatchFlow& Matches() const { return *matches; }
    NetFlow& Net() const { return *net; }

    void OpenPause();
    void WipeAndRestart(); // deletes all of the player's data, here and on the server

    void Start() override;
    void Update() override;
    void Destroyed() override;

private:
    friend class BootSequence;

    // These functions are in MainLoop.cpp.
    bool HandleShortcuts();
    void GoBack();      // what the back key does when no popup is open
    bool UpdatePause(); // pauses the match and its clock where needed; true while paused
    void DriveMatch();
    void ListenToWorld();

    std::unique_ptr<BootSequence> boot;
    std::unique_ptr<NetFlow> net;
    std::unique_ptr<MatchFlow> matches;
    std::unique_ptr<PrivacyFlow> privacy;
};
