#pragma once

#include "game/core/Minigame.h"
#include "game/ui/art/UiIcon.h"

#include <array>

class Pushable;
class SoccerPitch;

// Two teams push a ball into each other's goal. If it is a draw when time is up, the next goal wins.
class SoccerGame final : public Minigame {
public:
    float Duration = 90;        // seconds
    float OvertimeLength = 30;  // seconds
    float GoalPause = 2.6f;     // seconds of cheering after a goal
    float KickoffFreeze = 1.1f; // seconds after that in which everyone waits for the kickoff

    Pushable& Ball() const { return *ball; }
    // Whether play is interrupted, by the celebration of a goal or the wait for the kickoff.
    bool Paused() const { return pauseTimer > 0 || kickoffTimer > 0; }
    int Touches(const NorbleBody& norble) const { return PlayerOf(&norble).Touches; }
    int SlotOf(const NorbleBody& norble) const; // the player's index within the team
    static Vec2 AttackGoal(int team);

    std::string TitleKey() const override { return "mode.soccer"; }
    float RoundDuration() const override { return Duration; }
    MinigameScoring Scoring() const override { return MinigameScoring::Team; }
    std::string ObjectiveKey() const override { return "soccer.objective"; }
    UiIcon ObjectiveIcon() const override { return UiIcon::Trophy; }
    float TimerOverride() const override { return overtime ? overtimeLeft : -1; }
    bool IsFinished() const override;
    int TeamCount() const override { return 2; }

    void NetWrite(NetWriter& state) const override;
    void NetRead(NetReader& state) override;
    void NetEvent(NetReader& event) override;

    void Build() override;
    void Initialize(RoundManager& round) override;
    Vec2 GetSpawnPoint(int index, int count) const override;
    void ResetLevel() override;
    TimeUpAction OnTimeUp() override;
    std::string TimeUpMessageKey() const override { return overtime ? "soccer.golden" : ""; }
    void Tick(float dt, const NorbleList& norbles) override;
    void FrameCamera(CameraRig& rig, bool instant) override;

    int Score(const NorbleBody& norble) const override { return PlayerOf(&norble).Goals; }
    std::optional<std::string> ResultLine(const NorbleBody& norble) const override;
    std::string TeamNameKey(int team) const override { return team == 0 ? "soccer.blue" : "soccer.red"; }
    Color TeamColor(int team) const override;
    int TeamScore(int team) const override {
        return team == 0 || team == 1 ? goals[static_cast<std::size_t>(team)] : 0;
    }
    void BuildRanking(const NorbleList& norbles, const NorbleList& eliminated, NorbleList& ranking) const override;
    void GetWinners(const NorbleList& ranking, NorbleList& winners) const override;
    std::unique_ptr<IBotPlanner> CreateBotPlanner(NorbleBody& bot) override;

private:
    struct Player {
        int Goals = 0; // own goals don't count
        int Touches = 0;
        double LastContact = -1; // game time of the last contact with the ball
    };
    struct Place {
        int Team, Slot;
    };

    static Place PlaceOf(int index, int count);
    const Player& PlayerOf(const NorbleBody* norble) const;
    Player* Find(const NorbleBody* norble);
    int LeadingTeam() const; // -1 for a draw
    void OnTouched(const Pushable& prop, NorbleBody& norble, float impact);
    void Kickoff(const NorbleList& norbles);
    void ShowKickoff(const NorbleList& norbles) const;
    void Goal(int team);
    void ShowScorer(const NorbleBody& scorer, bool ownGoal) const;
    void ShowGoal(int team) const;

    SoccerPitch* pitch = nullptr;
    Pushable* ball = nullptr;
    std::array<int, 2> goals{};
    std::vector<Player> players; // in the order of the round's participants
    NorbleBody* lastTouch = nullptr;
    float pauseTimer = 0, kickoffTimer = 0, overtimeLeft = 0; // seconds
    bool overtime = false, goalInOvertime = false;
};
