#pragma once

#include "engine/scene/Component.h"

// Watches the frame rate, and lowers an automatic quality when the device can't keep up.
class PerformanceMonitor final : public Component {
public:
    static constexpr float Window = 4; // seconds over which frames are counted

    void Update() override;

private:
    float seconds = 0;
    int frames = 0, slowWindows = 0;
    float warmup = 6; // seconds that are not measured
};
