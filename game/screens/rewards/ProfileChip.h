#pragma once

#include "engine/base/Event.h"
#include "engine/scene/Component.h"
#include "engine/ui/RectTransform.h"
#include "game/screens/rewards/CountUp.h"
#include "game/ui/effects/UiAnim.h"

#include <string>

class Label;
class NorbleAvatar;
class UiButton;
class UiProgressBar;
struct UiPlace;

// Who plays here: the own creature, name, level and experience.
class ProfileChip final : public Component {
public:
    static constexpr Vec2 BlockSize{408, 104}; // layout units, whatever the place says

    static ProfileChip& Create(RectTransform& parent, const UiPlace& place);

    Ref<::UiButton> Button;
    Event<int> LevelReached; // the new one, when the count enters it

    RectTransform& AvatarRect() const;
    RectTransform& XpTarget() const { return *star; } // the level star, where experience lands

    void Hold(int xp); // at the experience from before a reward, until it counts up from there or is released
    void AnimateFrom(int xp, float seconds);
    void Release(); // it counts to what the player has
    int ShownXp() const { return xp.Shown(); }

    void Update() override;

private:
    void ApplyXp(bool instant);
    std::string XpText() const;
    void OnLookChanged();
    void OnPlayerChanged();

    Ref<NorbleAvatar> avatar;
    Ref<Label> nameLabel, levelLabel;
    Ref<RectTransform> star;
    Ref<UiProgressBar> bar;
    UiSpring starBump{1};
    CountUp xp;
    int shownLevel = 1;
};
