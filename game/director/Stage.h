#pragma once

#include "engine/base/Event.h"
#include "engine/scene/Component.h"
#include "game/core/NorbleWorld.h"
#include "game/director/MatchReport.h"
#include "game/hud/HudView.h"
#include "game/scene/CameraRig.h"

#include <functional>
#include <memory>
#include <optional>

class NorbleBody;
class PlayerController;
class RoundManager;
class SceneObject;
enum class GameModeKind;

// What all flows share: where in the game the player is, the world with its camera, HUD and controls, and the current
// match. It knows nothing about the flows.
class Stage : public Component {
public:
    enum class Flow { Boot, Menu, Transition, Match };

    Stage();
    ~Stage() override;

    static bool IsDedicatedServer();
    Flow CurrentFlow() const { return flow; }
    bool InMenu() const { return flow == Flow::Menu; }
    bool IsOnlineMatch() const; // whether the match has players on other devices, hosted here or elsewhere
    bool AcceptsPeers() const;  // whether others may join this device's session now
    // Takes the player to another place: closes popups, and runs `work` while a screen wipe hides the picture. `after`
    // runs when the picture is visible again.
    void Travel(Flow destination, std::function<void()> work, std::function<void()> after = {});
    // Like Travel, but at once and without a screen wipe.
    void Arrive(Flow place);

    // The world, HUD and controls live as long as the game.
    NorbleWorld World;
    HudView& Hud() const { return *hud; }
    CameraRig& Rig() const { return *rig; }
    PlayerController& Controls() const { return *hands; }

    // The current match, or null.
    Match* Current() const { return match.get(); }
    RoundManager* Round() const; // the current round; null in the playground
    NorbleBody* Player() const;
    const ModeDef* Mode = nullptr;
    float Seconds = 0; // how long this round has lasted, without pauses
    MatchReport Report;
    Ref<SceneObject> Scenery; // the scene when no match runs: the lobby, or a tournament's empty island or podium

    // The steps to a new round: Open creates an empty arena to seat the players in, MakeRound creates the round so that
    // others can listen to it, Begin starts it.
    Match& Open(GameModeKind kind);
    RoundManager& MakeRound();
    RoundManager& MakeReportedRound(); // like MakeRound, but the player gets and sees a reward at the end
    void Begin();
    void FaceCamera(); // turns all players to the camera; call it every frame
    void LetBotPlay(); // lets a bot steer the player's creature, for automated runs
    void ClearMode();
    Event<> Clearing;  // raised before the match is destroyed: drop all references to it
    void ResumeTime(); // ends any pause or slow motion

protected:
    HudView noHud;
    CameraRig noRig;
    HudView* hud = &noHud;
    CameraRig* rig = &noRig;
    std::unique_ptr<PlayerController> hands;
    Flow flow = Flow::Boot;
    // Speed of the game clock before the pause, to return to; only set while paused.
    std::optional<float> scaleBeforePause;

private:
    void FilmWinner(bool isPlayer);
    float ClearestYaw(const NorbleBody& winner) const;

    std::unique_ptr<Match> match;
};
