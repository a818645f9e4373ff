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
    std::function<void(BootMascot&, Vec2 place, bool isHero)> Landed; // place: relative to the content's centre

    void Build(RectTransform& content);
    void Cheer(float seconds); // looks happily at the finished title
    void HopByThemselves(bool on);
    void HopAll(float strength); // all but the big one: its landing makes the others hop
    void Leap();                 // all jump for joy, each higher than the one before
    void Update(const BootMoment& moment);

private:
    Ref<RectTransform> row;
    Ref<CanvasGroup> group;
    std::vector<Ref<BootMascot>> mascots; // in the order in which they fall
    Ref<BootMascot> hero;
};
