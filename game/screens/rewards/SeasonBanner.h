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

// Button with the player's progress in the season: the tier reached, and the points toward the next one.
class SeasonBanner final : public Component {
public:
    static SeasonBanner& Create(RectTransform& parent, const UiPlace& place);

    Ref<::UiButton> Button;
    Ref<RectTransform> IconTarget; // the banner's icon, where flying season points land
    Ref<UiBadge> Badge;            // number of rewards that can be claimed
    Event<int> TierReached;        // event with the new tier, raised when the displayed points reach it

    void Hold(int points); // shows these points until AnimateFrom or Release is called
    void AnimateFrom(int points, float seconds);
    void Release();
    int ShownPoints() const { return points.Shown(); }

    void Update() override;

private:
    void Apply(bool instant);
    std::string PointsText() const;

    Ref<Label> tierLabel;
    Ref<UiProgressBar> bar;
    Ref<RectTransform> star; // box with the tier's number
    UiSpring starBump{1};
    CountUp points;
    int shownTier = 0;
};
