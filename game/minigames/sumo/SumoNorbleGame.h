#pragma once

#include "game/core/Minigame.h"

class SumoArena;

// A game on an island that cracks away while everyone tries to push the others off. The last one standing wins.
class SumoNorbleGame final : public Minigame {
public:
    float Duration = 90;       // seconds until sudden death
    float ShrinkInterval = 15; // seconds of play after which the next ring falls
    float WarningTime = 2.5f;  // seconds of warning before a ring falls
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
    void OnRoundEnded() override;
    void Tick(float dt, const NorbleList& norbles) override;
    void FrameCamera(CameraRig& rig, bool instant) override;
    bool IsGround(Vec2 point) const override;

private:
    void TickSchedule(float dt);
    void Warn();
    void DropRing();

    SumoArena* arena = nullptr;
    float elapsed = 0;   // seconds since play began
    int shrinksDone = 0; // number of rings that fell by schedule; those of sudden death don't count
    bool warned = false, suddenDeath = false;
};
