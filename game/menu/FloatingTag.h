#pragma once

#include "engine/base/Math.h"
#include "engine/scene/Component.h"

#include <functional>

class CanvasGroup;
class Label;
class RectTransform;

// The player's name on a pill that floats over the head of their creature in the lobby.
class FloatingTag final : public Component {
public:
    // Creates the tag. It moves within `space` and stays below the counters at the top.
    static FloatingTag& Create(RectTransform& parent, RectTransform& space);

    std::function<Vec2()> ScreenPoint; // returns the point on the screen above which the tag floats, in pixels
    float Alpha = 1;                   // alpha to which the tag fades; a toast over the tag hides it meanwhile

    void RefreshName();
    void LateUpdate() override;

private:
    void Fit();

    Ref<RectTransform> rect, space;
    Ref<Label> label;
    Ref<CanvasGroup> group;
};
