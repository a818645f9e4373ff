#pragma once

#include "engine/scene/Component.h"
#include "game/core/NorbleWorld.h"
#include "game/hud/HudView.h"
#include "game/scene/CameraRig.h"

#include <functional>
#include <memory>
#include <optional>

class BootSequence;
class MatchFlow;
class NetFlow;
class NorbleBody;
class PlayerController;
class PrivacyFlow;
class RoundManager;

// The director: the one component that lives from launch to quit. It knows where the player is, takes him from one
// place to the next, and drives every frame. What happens at a place belongs to the parts it keeps.
class GameBootstrap final : public Component {
public:
    enum class Flow { Boot, Menu, Transition, Match };

    GameBootstrap();
    ~GameBootstrap() override;

    static GameBootstrap* Instance();
    // Makes the director, unless there is one.
    static void AutoBoot();
    static bool IsDedicatedServer();

    Flow CurrentFlow() const { return flow; }
    bool InMenu() const { return flow == Flow::Menu; }
    bool IsOnlineMatch() const; // others play along, here or at their host
    bool AcceptsPeers() const;  // whether others may join this device's session now
    // Every change of place: closes what is open, and works behind the wipe. Afterwards the screen is open again.
    void Travel(Flow destination, std::function<void()> work, std::function<void()> after = {});
    // At once, for whoever needs no wipe.
    void Arrive(Flow place);

    // What lives as long as the game.
    NorbleWorld World;
    HudView& Hud() const { return *hud; }
    CameraRig& Rig() const { return *rig; }
    PlayerController& Hands() const { return *hands; }
    MatchFlow& Matches() const { return *matches; }
    NetFlow& Net() const { return *net; }

    RoundManager* Round() const; // none in the playground
    NorbleBody* Player() const;

    void OpenPause();
    void ResumeTime();     // at its usual pace, whatever slowed or stopped it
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

    HudView noHud;
    CameraRig noRig;
    HudView* hud = &noHud;
    CameraRig* rig = &noRig;
    std::unique_ptr<PlayerController> hands;
    std::unique_ptr<BootSequence> boot;
    std::unique_ptr<MatchFlow> matches;
    std::unique_ptr<NetFlow> net; // goes before the match that it serves
    std::unique_ptr<PrivacyFlow> privacy;

    Flow flow = Flow::Boot;
    std::optional<float> scaleBeforePause; // while the match stands still
};
