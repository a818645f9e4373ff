#pragma once

#include "engine/scene/Component.h"
#include "engine/ui/RectTransform.h"

class CanvasGroup;
struct MatchReward;

// Card on the home screen with the rewards of the last match. It stays until Dismiss is called. Rewards fly to the
// counters from its chips.
class RewardBanner final : public Component {
public:
    static RewardBanner& Show(RectTransform& layer, const MatchReward& reward);
    void Dismiss(); // fades out and removes the card

    // Start points for flying rewards, relative to the layer's centre. Kristal and season points use a neighbouring
    // chip if the match brought none.
    Vec2 DamlaPoint() const;
    Vec2 KristalPoint() const;
    Vec2 XpPoint() const;
    Vec2 SeasonPoint() const;

    void Update() override;

private:
    void AddTitle(const MatchReward& reward);
    void AddChips(const MatchReward& reward);
    Vec2 PointOn(const RectTransform& chip, float toTheLeft) const;

    // Kristal and season points have no chip if the match brought none.
    Ref<RectTransform> card, damlaChip, xpChip, kristalChip, seasonChip;
    Ref<CanvasGroup> group;
    float time = 0, leaveTime = 0; // seconds since the card appeared, and since Dismiss
    bool leaving = false;
};
