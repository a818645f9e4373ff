#pragma once

#include "engine/base/Event.h"
#include "engine/scene/Component.h"
#include "game/core/Minigame.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

class CameraRig;
class HudView;
class RoundView;

enum class RoundPhase { Countdown, Playing, Ending, Results };

// Rules and phases of one round of a minigame: countdown, play, ending in slow motion, results. On a net client it
// follows the host and decides nothing. RoundView shows it to the player.
class RoundManager final : public Component {
public:
    RoundManager();
    ~RoundManager() override;

    float CountdownTime = 3;
    float EndingTime = 1.8f; // length of the slow-motion ending, in unscaled seconds
    float SlowMotionScale = 0.35f;
    float ScoreRefresh = 0.25f; // seconds between scoreboard refreshes
    bool ShowResultCard = true;
    bool Replica = false;
    bool HoldCountdown = false; // the countdown stands still while this is set, to wait for remote players

    // Raised when the round is over, with the player's placement, the number of participants, and whether they won.
    Event<int, int, bool> Finished;
    Event<RoundPhase> PhaseChanged;
    // Raised when a creature is out, with two text keys for the event feed: one if it is the local player, one for
    // anybody else.
    Event<NorbleBody&, std::string_view, std::string_view> NorbleEliminated;
    Event<NorbleBody&, float> NorbleFell; // raised when a creature falls, with the seconds until its respawn
    Event<TimeUpAction> TimeUpHandled;

    RoundPhase Phase() const { return phase; }
    float PhaseTime() const { return phaseTime; }
    HudView& Hud() const;
    CameraRig& Rig() const;
    Minigame& Game() const { return *game; }
    NorbleBody* Player() const { return player; }
    const NorbleList& Norbles() const { return norbles; }
    const NorbleList& Eliminated() const { return eliminated; }
    const NorbleList& Ranking() const { return ranking; }
    const NorbleList& Winners() const { return winners; }
    NorbleBody* Winner() const { return winners.empty() ? nullptr : winners.front(); }
    float TimeLeft() const { return timeLeft; }
    bool IsTimeUp() const { return timeUp; }
    float PlayTime() const { return playTime; }
    bool IsPlaying() const { return phase == RoundPhase::Playing; }
    bool EndedByForfeit() const { return forfeitEnd; }
    TimeUpAction LastTimeUpAction() const { return lastTimeUpAction; }
    int Competitors() const;
    int AliveCount() const;

    // Prepares the round. On servers, which have no HUD and no camera, both are null.
    void Init(Minigame& minigame, NorbleList participants, NorbleBody* playerNorble, HudView* hudView,
              CameraRig* cameraRig);
    void StartRound();
    void Tick(float dt, float unscaledDt);

    void Eliminate(NorbleBody* norble);
    void Eliminate(NorbleBody* norble, const std::string& feedLine);
    void Eliminate(NorbleBody* norble, std::string_view youKey, std::string_view otherKey);
    void Forfeit(NorbleBody* norble);
    void FallAndRespawn(NorbleBody* norble, float delay);
    NorbleBody* KnockoutCrediter(const NorbleBody* norble) const;
    float RespawnLeft(const NorbleBody* norble) const; // seconds until this creature respawns, or -1
    bool IsForfeited(const NorbleBody* norble) const;

    void NetApplyState(RoundPhase hostPhase, float hostPhaseTime, float hostTimeLeft, float hostPlayTime,
                       bool hostTimeUp, TimeUpAction action);
    void NetApplyEnding(const NorbleList& hostRanking, const NorbleList& hostWinners);
    void NetEliminate(NorbleBody* norble, std::string_view youKey, std::string_view otherKey, bool creditMe);
    void NetFall(NorbleBody* norble, bool creditMe);

    void Destroyed() override;

private:
    struct PendingRespawn {
        NorbleBody* Norble;
        float Timer;
    };

    void SetPhase(RoundPhase next);
    void LetGo();
    void TickCountdown(float dt, float unscaledDt);
    void TickPlaying(float dt);
    void TickSlowMotion(float unscaledDt);
    void TickReplica(float dt, float unscaledDt);
    void HandleTimeUp();
    void EndPlay();
    void EnterEnding();
    void MakeRoomForWinners(float dt);
    void EnterResults();
    int PlaceOfPlayer() const; // the local player's place; 0 when there is no player, or no ranking yet
    bool PlayerWon() const;

    void TickRespawns(float dt);
    void Return(NorbleBody& norble, float ghostSeconds);
    // Brings winners back who are in the water when play ends, so that everybody sees them. The others stay there.
    void ReturnWinners();
    void CreditKnockout(NorbleBody& norble);
    bool TakeOut(NorbleBody* norble, std::string_view feedLine);

    std::unique_ptr<RoundView> view; // shows the round to the player; created by Init
    NorbleList eliminated, forfeited, ranking, winners, norbles;
    std::vector<PendingRespawn> respawns;
    Minigame* game = nullptr;
    NorbleBody* player = nullptr;
    RoundPhase phase = RoundPhase::Countdown;
    float phaseTime = 0, timeLeft = 0, playTime = 0;
    bool timeUp = false, forfeitEnd = false;
    TimeUpAction lastTimeUpAction = TimeUpAction::SuddenDeath;
};
