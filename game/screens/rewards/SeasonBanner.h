#pragma once

#include "engine/base/Event.h"
#include "engine/scene/Component.h"
#include "engine/ui/RectTransform.h"
#include "game/screens/rewards/CountUp.h"
#include "game/ui/effects/UiAnim.h"

#include <string>

class Label;
class UiBadge;
class UiButton;
class UiProgressBar;
struct UiPlace;

// How far the player has come in the season: the tiers done, and the points toward the next.
class SeasonBanner final : public Component {
public:
    static SeasonBanner& Create(RectTransform& parent, const UiPlace& place);

    Ref<::UiButton> Button;
    Ref<RectTransform> IconTarget; // where season points land
    Ref<UiBadge> Badge;            // counts what can be claimed
    Event<int> TierReached;        // the tiers done, when the count completes one

    void Hold(int points); // as the profile's chip is held
    void AnimateFrom(int points, float seconds);
    void Release();
    int ShownPoints() const { return points.Shown(); }

    void Update() override;

private:
    void Apply(bool instant);
    std::string PointsText() const;

    Ref<Label> tierLabel;
    Ref<UiProgressBar> bar;
    Ref<RectTransform> star; // the tier's box
    UiSpring starBump{1};
    CountUp points;
    int shownTier = 0;
};
