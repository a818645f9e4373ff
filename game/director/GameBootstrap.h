#pragma once

#include "game/director/Stage.h"

class BootSequence;
class MatchFlow;
class NetFlow;
class PrivacyFlow;

// The director: the one component that lives from launch to quit. It drives every frame on its stage; how the player
// gets from one place to the next belongs to the parts it keeps.
class GameBootstrap final : public Stage {
public:
    GameBootstrap();
    ~GameBootstrap() override;

    static GameBootstrap* Instance();
    // Makes the director, unless there is one.
    static void AutoBoot();

    MatchFlow& Matches() const { return *matches; }
    NetFlow& Net() const { return *net; }

    void OpenPause();
    void WipeAndRestart(); // deletes everything about the player, here and at the server

    void Start() override;
    void Update() override;
    void Destroyed() override;

private:
    friend class BootSequence;

    // MainLoop.cpp
    bool HandleShortcuts();
    void GoBack();      // as the back key does when no popup is open
    bool StandsStill(); // and the game's clock with it
    void DriveMatch();
    void ListenToWorld();

    std::unique_ptr<BootSequence> boot;
    std::unique_ptr<NetFlow> net;
    std::unique_ptr<MatchFlow> matches;
    std::unique_ptr<PrivacyFlow> privacy;
};
