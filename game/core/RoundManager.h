#pragma once

#include "engine/base/Event.h"
#include "engine/scene/Component.h"
#include "game/core/Minigame.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

class CameraRig;
class CrownDisplay;
class HudView;
enum class MusicTrack;

enum class RoundPhase { Countdown, Playing, Ending, Results };

// One round of a minigame: countdown, play, the end in slow motion, results. On a net client it follows
// the host instead of deciding.
class RoundManager final : public Component {
public:
    float CountdownTime = 3;
    float EndingTime = 1.8f; // unscaled seconds
    float SlowMotionScale = 0.35f;
    float ScoreRefresh = 0.25f; // seconds between scoreboard refreshes
    bool ShowResultCard = true;
    bool Replica = false;
    bool HoldCountdown = false; // remote players are not ready yet

    Event<int, int, bool> Finished; // placement, total, won
    Event<RoundPhase> PhaseChanged;
    Event<NorbleBody&, std::string_view, std::string_view>
        NorbleEliminated;                 // keys of its feed line, for you and others
    Event<NorbleBody&, float> NorbleFell; // seconds until the respawn is due
    Event<TimeUpAction> TimeUpHandled;

    RoundPhase Phase() const { return phase; }
    float PhaseTime() const { return phaseTime; }
    HudView& Hud() const { return *hud; }
    CameraRig& Rig() const { return *rig; }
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

    // HUD and camera may be none: then nothing is shown or filmed.
    void Init(Minigame& minigame, NorbleList participants, NorbleBody* playerNorble, HudView* hudView,
              CameraRig* cameraRig);
    void StartRound();
    void Tick(float dt, float unscaledDt);
    // Whether nothing can change the player's place any more: he is out for good, or the round is decided.
    bool IsPlaceCertain() const;
    void FinishEarly(); // with the place that is certain, for a player who doesn't wait for the results

    void Eliminate(NorbleBody* norble);
    void Eliminate(NorbleBody* norble, const std::string& feedLine);
    void Eliminate(NorbleBody* norble, std::string_view youKey, std::string_view otherKey);
    void Forfeit(NorbleBody* norble);
    void FallAndRespawn(NorbleBody* norble, float delay);
    NorbleBody* KnockoutCrediter(const NorbleBody* norble) const;
    float RespawnLeft(const NorbleBody* norble) const; // -1 for none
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

    void ClearTraces();
    void SetPhase(RoundPhase next);
    void RemoveCrowns();
    void LetGo();
    void TickCountdown(float dt, float unscaledDt);
    void TickPlaying(float dt);
    void TickSlowMotion(float unscaledDt);
    void TickReplica(float dt, float unscaledDt);
    void ShowDigit(bool withSound);
    void HandleTimeUp(TimeUpAction action);
    void TickRespawns(float dt);
    void CreditKnockout(NorbleBody& norble);
    bool TakeOut(NorbleBody* norble, const std::string& feedLine);
    void ShowElimination(NorbleBody& norble, const std::string& feedLine);
    void FeelElimination(const NorbleBody& norble);
    void ShowFall(NorbleBody& norble);
    void FeelFall(const NorbleBody& norble);
    std::string FeedLine(const NorbleBody& norble, std::string_view youKey, std::string_view otherKey) const;
    void EndPlay();
    void EnterEnding();
    void ShowResults();
    void UpdateHud(bool force);
    int PlaceOfPlayer() const;
    bool PlayerWon() const;
    std::string ResultTitle(bool won) const;
    std::string ResultSubtitle(bool won, int placement) const;

    NorbleList eliminated, forfeited, ranking, winners, norbles;
    std::vector<PendingRespawn> respawns;
    std::vector<Ref<CrownDisplay>> crowns;
    Minigame* game = nullptr;
    NorbleBody* player = nullptr;
    HudView* hud = nullptr;
    CameraRig* rig = nullptr;
    RoundPhase phase = RoundPhase::Countdown;
    float phaseTime = 0, timeLeft = 0, playTime = 0, scoreTimer = 0;
    int lastCountdown = -1;
    bool timeUp = false, forfeitEnd = false;
    TimeUpAction lastTimeUpAction = TimeUpAction::SuddenDeath;
    std::optional<MusicTrack> musicBefore; // sudden death began
};
