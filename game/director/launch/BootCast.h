#pragma once

#include "engine/ui/RectTransform.h"
#include "game/director/launch/BootMoment.h"

#include <functional>
#include <vector>

class BootMascot;
class CanvasGroup;

// The five creatures that drop in.
class BootCast {
public:
    std::function<void(BootMascot&, Vec2 place, bool isHero)> Landed; // the place counts from the content's middle

    void Build(RectTransform& content);
    void Cheer(float seconds); // at the title, once it is complete
    void HopByThemselves(bool on);
    void HopAll(float strength); // all but the big one, who made them
    void Leap();                 // for joy, one higher than the other
    void Update(const BootMoment& moment);

private:
    Ref<RectTransform> row;
    Ref<CanvasGroup> group;
    std::vector<Ref<BootMascot>> mascots; // in the order in which they fall
    Ref<BootMascot> hero;
};
