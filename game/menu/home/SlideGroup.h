#pragma once

#include "engine/ui/RectTransform.h"
#include "game/ui/effects/UiAnim.h"

class CanvasGroup;

// Controls that slide in from beyond the screen's edge, and out again.
class SlideGroup {
public:
    // `away`: offset from the current position to the hidden one. `delay`: seconds before the group slides in.
    SlideGroup(RectTransform& rect, Vec2 away, float delay = 0);

    void Restart() { time = 0; } // starts the delay again
    void Arrive();               // skips the animation
    void Move(bool wanted, float dt);

private:
    Ref<RectTransform> rect;
    Ref<CanvasGroup> group;
    Vec2 rest, away;
    float delay, time = 0; // seconds
    UiSpring presence{0};
};
