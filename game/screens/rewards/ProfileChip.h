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

// The player's creature, name, level and experience on the home screen. Experience counts up instead of jumping.
class ProfileChip final : public Component {
public:
    static constexpr Vec2 BlockSize{408, 104}; // the chip's size in layout units; the size of `place` is ignored

    static ProfileChip& Create(RectTransform& parent, const UiPlace& place);

    Ref<::UiButton> Button;
    Event<int> LevelReached; // event with the new level, raised when the displayed experience reaches it

    RectTransform& AvatarRect() const;
    RectTransform& XpTarget() const { return *star; } // the level star, where flying experience lands

    void Hold(int xp); // shows this experience until AnimateFrom or Release is called
    void AnimateFrom(int xp, float seconds);
    void Release(); // ends Hold: counts to the player's real experience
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
