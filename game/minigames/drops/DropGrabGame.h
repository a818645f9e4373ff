#pragma once

#include "game/core/Minigame.h"
#include "game/minigames/drops/DropField.h"
#include "game/ui/art/UiIcon.h"

class SumoArena;
struct DropsLost;
struct DropsSpilled;

// Collect the most drops. Hits make a creature spill some, and a fall costs half of them. Carrying many makes it big
// and slow.
class DropGrabGame final : public Minigame {
public:
    float Duration = 75;                    // length of a round in seconds
    float RainStart = 2.4f, RainEnd = 3.4f; // drops that fall per second, at the start and at the end
    float DownpourTime = 15;                // seconds before the end at which the downpour begins
    float DownpourBoost = 1.9f;
    float GoldChance = 0.07f; // share of golden drops; doubled in the downpour
    int MaxOnGround = 34;
    float SpawnRadius = 4.6f, DropAreaRadius = 5.9f;

    DropField& Field() const { return *field; }
    SumoArena& Floor() const { return *arena; }

    std::string TitleKey() const override { return "mode.drops"; }
    float RoundDuration() const override { return Duration; }
    IArenaInfo* Arena() override;
    MinigameScoring Scoring() const override { return MinigameScoring::Score; }
    std::string ObjectiveKey() const override { return "drops.objective"; }
    UiIcon ObjectiveIcon() const override { return UiIcon::Drop; }

    void NetWrite(NetWriter& state) const override;
    void NetRead(NetReader& state) override;
    void NetEvent(NetReader& event) override;

    void Build() override;
    void Initialize(RoundManager& round) override;
    Vec2 GetSpawnPoint(int index, int count) const override;
    Vec2 GetRespawnPoint(NorbleBody& norble) const override;
    void ResetLevel() override;
    void OnRoundStarted() override;
    void Tick(float dt, const NorbleList& norbles) override;
    void FrameCamera(CameraRig& rig, bool instant) override;

    int Score(const NorbleBody& norble) const override;
    // Breaks ties in the ranking: of creatures with equal scores, the one that reached its score first leads.
    double Lead(const NorbleBody& norble) const override;
    UiIcon ScoreIcon() const override { return UiIcon::Drop; }
    std::optional<std::string> ResultLine(const NorbleBody& norble) const override;
    bool IsGround(Vec2 point) const override;
    std::unique_ptr<IBotPlanner> CreateBotPlanner(NorbleBody& bot) override;

private:
    struct Purse {
        const NorbleBody* Owner;
        int Drops;
        float BaseRadius; // the creature's radius without any drops
        double Since = 0; // game time at which the creature's number of drops last changed
    };

    Purse& PurseOf(const NorbleBody& norble);
    void SetDrops(const NorbleBody& norble, int drops);
    void Add(const NorbleBody& norble, int amount);
    void TickRain(float dt);
    void BeginDownpour();
    void RainOne();
    void ApplySize(NorbleBody& norble);
    void CollectFor(NorbleBody& norble);
    void Swallow(DropField::Drop& drop, NorbleBody& norble);
    void FeelPickup(const DropField::Drop& drop, const NorbleBody& norble);
    void FellOff(NorbleBody& norble);
    void ShowLost(const NorbleBody& norble, int lost);
    void OnNorbleHit(NorbleBody& hitter, NorbleBody& victim, float impact, bool burst);
    DropField::Drop& SprayFrom(const NorbleBody& victim, Vec2 direction, float speed, float lift, int value);
    void ShowSpilled(const NorbleBody& hitter, const NorbleBody& victim, int lost);
    void Follow(const DropsSpilled& told);
    void Follow(const DropsLost& told);

    SumoArena* arena = nullptr;
    DropField* field = nullptr;
    std::vector<Purse> purses;
    float rainOwed = 0; // number of drops that should have fallen by now but haven't, including a fraction
    bool downpour = false;
    int pickupStreak = 0; // how many drops the local player picked up in quick succession; each one sounds higher
    double lastPickupTime = -10;
};
