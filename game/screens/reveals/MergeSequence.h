#pragma once

#include "game/player/norbles/NorbleCollection.h"
#include "game/screens/reveals/NorbleReveal.h"

#include <array>
#include <functional>
#include <string_view>
#include <vector>

class BootMascot;
enum class UiIcon;

// Shows how three creatures of the same class swirl together and merge into one of the next level.
class MergeSequence final : public NorbleReveal {
public:
    using Done = std::function<void(const MergeResult&)>;
    enum class Phase { Intro, Gather, Result };

    // Merges the creatures and shows it. Returns null if there aren't enough to merge, without telling the player.
    static MergeSequence* Play(const NorbleClassDef& def, Done done = {});

    // Return the text key and the icon of what a creature gains when it reaches this level.
    static std::string_view RewardKey(int level);
    static UiIcon RewardIcon(int level);

    Phase CurrentPhase() const { return phase; }

    void OnTap() override;
    void Back() override;
    bool ShowingResult() const override { return phase == Phase::Result; }
    void Update() override;

private:
    void Build();
    BootMascot& AddFigure(std::string name, bool variant, int level, float size, Vec2 ground);
    void Enter(Phase next);
    void ShowCopies(float dt);
    void Gather();
    void Fuse();
    void BuildCard(int level);
    void ShowCard(float dt);
    void ShowNewStar(float dt);
    void Finish();

    const NorbleClassDef* def = nullptr;
    MergeResult result;
    Done onDone;

    Phase phase = Phase::Intro;
    float phaseTime = 0; // seconds since the current phase began
    bool fused = false;
    std::array<Ref<BootMascot>, 3> copies;
    std::array<Vec2, 3> starts{Vec2(0.0f), Vec2(0.0f), Vec2(0.0f)};
    Ref<BootMascot> merged;
    std::vector<Ref<Image>> stars;
    Ref<RectTransform> starAnchor, card, okButton;
};
