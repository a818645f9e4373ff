#pragma once

#include "game/core/Minigame.h"

class SumoArena;

// Push the others off the island while it cracks away. The last one standing wins.
class SumoNorbleGame final : public Minigame {
public:
    float Duration = 90;       // seconds
    float ShrinkInterval = 15; // seconds of play between ring drops
    float WarningTime = 2.5f;  // seconds before each drop
    float SpawnRadius = 4.6f;
    float EdgeTolerance = 0.15f; // share of a body's radius that may hang over the edge

    std::string TitleKey() const override { return "mode.sumo"; }
    float RoundDuration() const override { return Duration; }
    IArenaInfo* Arena() override;
    std::string ObjectiveKey() const override { return "sumo.objective"; }

    void NetWrite(NetWriter& state) const override;
    void NetRead(NetReader& state) override;

    void Build() override;
    Vec2 GetSpawnPoint(int index, int count) const override;
    void ResetLevel() override;
    TimeUpAction OnTimeUp() override;
    void Tick(float dt, const NorbleList& norbles) override;
    void FrameCamera(CameraRig& rig, bool instant) override;
    bool IsGround(Vec2 point) const override;

private:
    void TickSchedule(float dt);
    void Warn();
    void DropRing();

    SumoArena* arena = nullptr;
    float elapsed = 0;   // seconds of play
    int shrinksDone = 0; // rings dropped by schedule; those of sudden death don't count
    bool warned = false, suddenDeath = false;
};
