#pragma once

#include "engine/scene/Component.h"
#include "engine/ui/RectTransform.h"

class CanvasGroup;
struct MatchReward;

// The card with what a match has brought, back on the home screen. It stays until it is dismissed; the rewards fly out
// of its chips.
class RewardBanner final : public Component {
public:
    static RewardBanner& Show(RectTransform& layer, const MatchReward& reward);
    void Dismiss(); // it fades, then it is gone

    // Where flights begin, from the middle of the layer. What is not on the card leaves from a neighbour.
    Vec2 DamlaPoint() const;
    Vec2 KristalPoint() const;
    Vec2 XpPoint() const;
    Vec2 SeasonPoint() const;

    void Update() override;

private:
    void AddTitle(const MatchReward& reward);
    void AddChips(const MatchReward& reward);
    Vec2 PointOn(const RectTransform& chip, float toTheLeft) const;

    Ref<RectTransform> card, damlaChip, xpChip, kristalChip, seasonChip; // the last two only when there is something
    Ref<CanvasGroup> group;
    float time = 0, leaveTime = 0; // seconds
    bool leaving = false;
};
