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

// What all roads share: where the player is, the world with its camera, HUD and controls, and the match that is played
// now. It knows none of them.
class Stage : public Component {
public:
    enum class Flow { Boot, Menu, Transition, Match };

    Stage();
    ~Stage() override;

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

    // What is played, if anything.
    Match* Current() const { return match.get(); }
    RoundManager* Round() const; // none in the playground
    NorbleBody* Player() const;
    const ModeDef* Mode = nullptr;
    float Seconds = 0; // that this round has lasted, without pauses
    MatchReport Report;
    Ref<SceneObject> Scenery; // in place of a match: the lobby, a tournament's empty island, its podium

    // For one round: an empty arena for the seats, then the round for whoever wants to hear of it, then it begins.
    Match& Open(GameModeKind kind);
    RoundManager& MakeRound();
    RoundManager& MakeReportedRound(); // its end pays, and shows it
    void Begin();
    void FaceCamera(); // everybody who plays, in every frame
    void LetBotPlay(); // for the player: for runs without one
    void ClearMode();
    Event<> Clearing;  // the match is about to go: whoever serves it lets go
    void ResumeTime(); // at its usual pace, whatever slowed or stopped it

protected:
    HudView noHud;
    CameraRig noRig;
    HudView* hud = &noHud;
    CameraRig* rig = &noRig;
    std::unique_ptr<PlayerController> hands;
    Flow flow = Flow::Boot;
    std::optional<float> scaleBeforePause; // while the match stands still

private:
    void FilmWinner(bool isPlayer);
    float ClearestYaw(const NorbleBody& winner) const;

    std::unique_ptr<Match> match;
};
