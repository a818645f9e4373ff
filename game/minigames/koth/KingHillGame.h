#pragma once

#include "game/core/Minigame.h"
#include "game/minigames/koth/HillZone.h"
#include "game/ui/art/UiIcon.h"

// A game for points: the creature nearest to the middle of the glowing circle earns them, and earns them faster when it
// is alone there.
class KingHillGame final : public Minigame {
public:
    static constexpr Vec2 IslandHalf{7.4f, 7.4f};
    static constexpr float IslandCorner = 2.8f;

    // Seconds of a round, between two hops of the circle, and of warning before each hop.
    float Duration = 80, MoveInterval = 16, WarnTime = 3;
    float ContestedRate = 0.35f; // points per second when others are in the circle too; alone, it is 1

    const HillZone& Zone() const { return zone; }
    NorbleBody* Owner() const { return owner; }
    bool Contested() const { return contested; }

    std::string TitleKey() const override { return "mode.koth"; }
    float RoundDuration() const override { return Duration; }
    MinigameScoring Scoring() const override { return MinigameScoring::Score; }
    std::string ObjectiveKey() const override { return "koth.objective"; }

    void NetWrite(NetWriter& state) const override;
    void NetRead(NetReader& state) override;

    void Build() override;
    Vec2 GetSpawnPoint(int index, int count) const override;
    Vec2 GetRespawnPoint(NorbleBody& norble) const override;
    void ResetLevel() override;
    void Tick(float dt, const NorbleList& norbles) override;
    void FrameCamera(CameraRig& rig, bool instant) override;

    int Score(const NorbleBody& norble) const override;
    double Lead(const NorbleBody& norble) const override { return PointsOf(norble); }
    UiIcon ScoreIcon() const override { return UiIcon::Crown; }
    std::optional<std::string> ResultLine(const NorbleBody& norble) const override;
    bool IsGround(Vec2 point) const override;
    std::unique_ptr<IBotPlanner> CreateBotPlanner(NorbleBody& bot) override;

private:
    void TickZone(float dt);
    void Announce();
    void HopTo(int spot);
    void DropThoseOffIsland(const NorbleList& norbles);
    void TakeHill(float dt, const NorbleList& norbles);
    float PointsOf(const NorbleBody& norble) const;
    void SetPoints(int index, float value);
    void SetOwner(NorbleBody* newOwner, bool newContested);
    void Sparkle(float dt) const;

    std::vector<Vec2> outline; // outline of the island
    HillZone zone;
    std::vector<float> points; // points of each participant
    NorbleBody* owner = nullptr;
    bool contested = false;
    float zoneTimer = 0;       // seconds of play since the last hop
    float messageCooldown = 0; // seconds until another message may be shown
    int celebrated = 0;        // points of the local player that were already shown as "+1"
};
