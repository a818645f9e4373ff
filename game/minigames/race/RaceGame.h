#pragma once

#include "game/core/Minigame.h"
#include "game/ui/art/UiIcon.h"

class RaceTrack;

// The first racer across the line wins. Racers who fall continue from their last checkpoint. After the first finish,
// the others have little time left.
class RaceGame final : public Minigame {
public:
    float Duration = 120; // seconds
    float HurryTime = 20; // seconds left for the others after the first finish

    RaceTrack& Track() const { return *track; }
    bool Finished(const NorbleBody& norble) const { return RacerOf(&norble).FinishTime >= 0; }
    int CheckpointOf(const NorbleBody& norble) const { return RacerOf(&norble).Checkpoint; }
    float Progress(const NorbleBody& norble) const;               // 0 at the start, 1 at the finish line
    const NorbleList& FinishOrder() const { return finishOrder; } // includes racers who have left since

    std::string TitleKey() const override { return "mode.race"; }
    float RoundDuration() const override { return Duration; }
    MinigameScoring Scoring() const override { return MinigameScoring::Race; }
    std::string ObjectiveKey() const override { return "race.objective"; }
    UiIcon ObjectiveIcon() const override { return UiIcon::Bolt; }
    bool ThinSqueeze() const override { return true; }
    float TimerOverride() const override { return hurryLeft; }
    bool IsFinished() const override;

    void NetWrite(NetWriter& state) const override;
    void NetRead(NetReader& state) override;
    void NetEvent(NetReader& event) override;

    void Build() override;
    Vec2 GetSpawnPoint(int index, int count) const override;
    Vec2 GetRespawnPoint(NorbleBody& norble) const override;
    void ResetLevel() override;
    void OnRoundStarted() override;
    void Tick(float dt, const NorbleList& norbles) override;
    void FrameCamera(CameraRig& rig, bool instant) override;
    bool EndShot(CameraRig& rig, const NorbleList& winners) override;

    int Score(const NorbleBody& norble) const override; // percentage of the course
    std::string ScoreText(const NorbleBody& norble) const override;
    UiIcon ScoreIcon() const override { return UiIcon::None; }
    std::optional<std::string> ResultLine(const NorbleBody& norble) const override;
    void GetCounter(const NorbleList& norbles, int& value, int& total) const override;
    void BuildRanking(const NorbleList& norbles, const NorbleList& eliminated, NorbleList& ranking) const override;
    void GetWinners(const NorbleList& ranking, NorbleList& winners) const override;

    bool IsGround(Vec2 point) const override;
    std::unique_ptr<IBotPlanner> CreateBotPlanner(NorbleBody& bot) override;

private:
    struct Racer {
        float Best = 0; // the farthest y on the ground
        int Checkpoint = 0;
        float FinishTime = -1; // seconds of play; below 0 while racing
    };

    const Racer& RacerOf(const NorbleBody* norble) const;
    void Advance(NorbleBody& norble, Racer& racer);
    void Finish(NorbleBody& norble, Racer& racer);
    void ShowCheckpoint(const NorbleBody& norble) const;
    void CrossLine(NorbleBody& norble, int place);
    void ShowFinish(NorbleBody& norble, int place) const;
    void FeelFinish(int place) const;
    const NorbleBody* Filmed() const;

    RaceTrack* track = nullptr;
    std::vector<Racer> racers; // in the order of the round's participants
    NorbleList finishOrder;
    float hurryLeft = -1; // seconds; below 0 until someone has finished
    float cameraY = 0;
};
