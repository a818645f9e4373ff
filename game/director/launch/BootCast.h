#pragma once

#include "engine/ui/RectTransform.h"
#include "game/director/launch/BootMoment.h"

#include <functional>
#include <vector>

class BootMascot;
class CanvasGroup;

// The five mascots that drop into the launch screen.
class BootCast {
public:
    // Called when a mascot lands; place is relative to the content's centre.
    std::function<void(BootMascot&, Vec2 place, bool isHero)> Landed;

    void Build(RectTransform& content);
    void Cheer(float seconds); // makes the mascots look happily at the finished title
    void HopByThemselves(bool on);
    void HopAll(float strength); // makes all mascots hop except the big one, whose landing shakes them
    void Leap();                 // makes all mascots jump for joy, each higher than the one before
    void Update(const BootMoment& moment);

private:
    Ref<RectTransform> row;
    Ref<CanvasGroup> group;
    std::vector<Ref<BootMascot>> mascots; // the mascots in the order in which they fall
    Ref<BootMascot> hero;
};
