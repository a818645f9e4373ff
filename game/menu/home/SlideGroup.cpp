#include "game/menu/home/SlideGroup.h"

#include "engine/ui/CanvasGroup.h"

SlideGroup::SlideGroup(RectTransform& rect, Vec2 away, float delay)
    : rect(rect), group(rect.Object().Add<CanvasGroup>()), rest(rect.Position()), away(away), delay(delay) {}

void SlideGroup::Arrive() {
    time = delay;
    presence = UiSpring(1);
}

void SlideGroup::Move(bool wanted, float dt) {
    constexpr float Usable = 0.6f, Gone = 0.001f; // how far in the controls must be to take touches, and to be drawn
    time += dt;
    const float share = presence.Step(wanted && time >= delay ? 1 : 0, 160, 17, dt);
    rect->Object().SetActive(wanted || share > Gone);
    rect->SetPosition(rest + away * (1 - share));
    group->SetAlpha(Clamp01(1.5f * share));
    group->SetCatchesPointers(wanted && share > Usable);
}
