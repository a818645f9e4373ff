#pragma once

#include "engine/base/Math.h"
#include "engine/scene/Component.h"

#include <functional>

class CanvasGroup;
class Label;
class RectTransform;

// The player's name on a pill that floats over the hero's head.
class FloatingTag final : public Component {
public:
    // Space: in whose rectangle it moves.
    static FloatingTag& Create(RectTransform& parent, RectTransform& space);

    std::function<Vec2()> ScreenPoint; // where it stands, in pixels
    float Alpha = 1;                   // that it fades to

    void RefreshName();
    void LateUpdate() override;

private:
    void Fit();

    Ref<RectTransform> rect, space;
    Ref<Label> label;
    Ref<CanvasGroup> group;
};
