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
    // `space`: the tag moves within this rectangle and stays below the counters at its top.
    static FloatingTag& Create(RectTransform& parent, RectTransform& space);

    std::function<Vec2()> ScreenPoint; // the point below the tag, in pixels
    float Alpha = 1;                   // the tag fades to this value

    void RefreshName();
    void LateUpdate() override;

private:
    void Fit();

    Ref<RectTransform> rect, space;
    Ref<Label> label;
    Ref<CanvasGroup> group;
};
