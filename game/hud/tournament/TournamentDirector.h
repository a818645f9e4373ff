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

// Runs a tournament from screen to screen: the entrants, the random choice of a game, its round, the standings, and so
// on until the podium. The rounds themselves are created by StartRound. Everything advances in Tick() only, so it stops
// when the caller pauses.
class TournamentDirector {
public:
    TournamentDirector(SceneObject& parent, Tournament& tournament, HudView& hud);
    ~TournamentDirector();

    // Creates the next round, with or without the player.
    std::function<RoundManager*(GameModeKind kind, bool playerPlays)> StartRound;
    std::function<void()> ShowPodium, Leave;
    std::function<void(const std::string& step)> Trace;

    void Begin();
    void Tick(float dt); // real seconds
    void Skip();         // ends the current wait, like the Continue button
    void Abort();        // stops at once; the overlay stays until the director is destroyed

    TournamentState State() const { return state; }
    TournamentOverlay& Overlay() const { return *overlay; }
    // Null until the player is eliminated or the tournament is over.
    const std::shared_ptr<MatchReward>& Reward() const { return reward; }
    bool RewardsAtStake() const;

private:
    void Note(const std::string& step) const;
    bool IsWaitOver(float dt);
    void GoOn(); // goes on to the next screen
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
    std::optional<GameModeKind> next; // already chosen, so that the standings can announce it
    GameModeKind game = GameModeKind::Sumo;
    TournamentState state = TournamentState::Intro;
    float time = 0;       // seconds in this state; for a round, since its end
    bool skipped = false; // the current wait was skipped
    bool spectating = false;
};
