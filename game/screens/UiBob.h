#pragma once

#include "engine/scene/Component.h"
#include "engine/ui/RectTransform.h"

#include <optional>

// Lets a picture float up and down around the place where it was put, and tilt a little.
class UiBob final : public Component {
public:
    static UiBob& Attach(RectTransform& rect, float amplitude = 8, float phase = 0);

    float Amplitude = 8;           // layout units
    float Speed = 2.2f, Phase = 0; // radians, and radians a second
    void Update() override;

private:
    std::optional<Vec2> home;
};
