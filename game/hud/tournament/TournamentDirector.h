#pragma once

#include "engine/base/Ref.h"
#include "game/hud/tournament/Tournament.h"

#include <functional>
#include <memory>
#include <optional>

class HudView;
class RoundManager;
class SceneObject;
class TournamentOverlay;
struct MatchReward;

enum class TournamentState { Intro, Roulette, Round, Standings, PlayerOut, Podium, Aborted };

// Leads through a tournament: the field, a game by chance, its round, who fell, and so on until the podium. Others
// build the rounds. Nothing goes on unless it is ticked, so a pause stops all of it.
class TournamentDirector {
public:
    TournamentDirector(SceneObject& parent, Tournament& tournament, HudView& hud);
    ~TournamentDirector();

    // Builds the next round, with the player in it or without him.
    std::function<RoundManager*(GameModeKind kind, bool playerPlays)> StartRound;
    std::function<void()> ShowPodium, Leave;
    std::function<void(const std::string& step)> Trace;

    void Begin();
    void Tick(float dt); // unscaled
    void Skip();         // ends a wait as the button does
    void Abort();        // at once; its screen stays as it is until the director goes

    TournamentState State() const { return state; }
    TournamentOverlay& Overlay() const { return *overlay; }
    const std::shared_ptr<MatchReward>& Reward() const { return reward; } // none before the player is out, or through
    bool RewardsAtStake() const;

private:
    void Note(const std::string& step) const;
    bool IsWaitOver(float dt);
    void GoOn(); // from a screen to what follows it
    void DrawGame();
    void PlayRound();
    void SetUpHud(bool playerPlays) const;
    void WatchRound(float dt);
    void EndRound();
    void PayPlayer();
    void Enter(TournamentState next, const std::string& step);

    Tournament& tournament;
    HudView& hud;
    Ref<TournamentOverlay> overlay;
    Ref<RoundManager> round;
    std::shared_ptr<MatchReward> reward;
    std::optional<GameModeKind> next; // drawn early, for the standings to announce
    GameModeKind game = GameModeKind::Sumo;
    TournamentState state = TournamentState::Intro;
    float time = 0;       // seconds in this state, or since its round is over
    bool skipped = false; // this wait
    bool spectating = false;
};
