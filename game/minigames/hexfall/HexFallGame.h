#pragma once

#include "game/core/Minigame.h"
#include "game/minigames/hexfall/HexTiles.h"
#include "game/ui/art/UiIcon.h"

// The floor's stones wear down under everyone's feet. Whoever falls into the water is eliminated.
class HexFallGame final : public Minigame {
public:
    float Duration = 90;            // seconds until sudden death, when the whole floor sinks
    float StandLimit = 1.5f;        // seconds until a stone wears down under someone who stands still
    float CollapseInterval = 0.22f; // seconds between two sinking stones in sudden death

    const HexTiles& Floor() const { return tiles; }

    std::string TitleKey() const override { return "mode.hexfall"; }
    float RoundDuration() const override { return Duration; }
    std::string ObjectiveKey() const override { return "hexfall.objective"; }
    UiIcon ObjectiveIcon() const override { return UiIcon::Alert; }
    std::string TimeUpMessageKey() const override { return "hexfall.collapse"; }

    void NetWrite(NetWriter& state) const override;
    void NetRead(NetReader& state) override;

    void Build() override;
    Vec2 GetSpawnPoint(int index, int count) const override;
    void ResetLevel() override;
    TimeUpAction OnTimeUp() override;
    void OnRoundEnded() override { tiles.Settle(); }
    void Tick(float dt, const NorbleList& norbles) override;
    void FrameCamera(CameraRig& rig, bool instant) override;
    bool IsGround(Vec2 point) const override;
    std::unique_ptr<IBotPlanner> CreateBotPlanner(NorbleBody& bot) override;

private:
    void StepOn(HexTile& tile, const NorbleBody& norble, const HexTile*& last);
    void WearDown(float dt, bool playing);

    HexTiles tiles;
    bool isBuilt = false;
    std::vector<const HexTile*> lastTiles; // the last stone that each participant stepped onto
    float collapseTimer = 0;               // seconds
};
