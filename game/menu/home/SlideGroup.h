#pragma once

#include "engine/ui/RectTransform.h"
#include "game/ui/effects/UiAnim.h"

class CanvasGroup;

// Controls that slide in from beyond the screen's edge, and out again.
class SlideGroup {
public:
    // Away is where they wait, seen from where they lie now. They come a little later than others, by the delay.
    SlideGroup(RectTransform& rect, Vec2 away, float delay = 0);

    void Restart() { time = 0; } // the delay counts anew
    void Arrive();               // at once
    void Move(bool wanted, float dt);

private:
    Ref<RectTransform> rect;
    Ref<CanvasGroup> group;
    Vec2 rest, away;
    float delay, time = 0; // seconds
    UiSpring presence{0};
};
