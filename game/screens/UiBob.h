#pragma once

#include "engine/scene/Component.h"
#include "engine/ui/RectTransform.h"

#include <optional>

// A component that makes a widget float up and down around its position, and tilt a little.
class UiBob final : public Component {
public:
    static UiBob& Attach(RectTransform& rect, float amplitude = 8, float phase = 0);

    float Amplitude = 8;           // how far the widget moves up and down, in layout units
    float Speed = 2.2f, Phase = 0; // Speed in radians a second, Phase in radians
    void Update() override;

private:
    std::optional<Vec2> home;
};
