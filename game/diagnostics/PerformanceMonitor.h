#pragma once

#include "engine/scene/Component.h"

// Watches the frame rate and lowers the automatic quality level if the device is too slow.
class PerformanceMonitor final : public Component {
public:
    static constexpr float Window = 4; // length of one frame rate measurement, in seconds

    void Update() override;

private:
    float seconds = 0;
    int frames = 0, slowWindows = 0;
    float warmup = 6; // seconds to wait before the next frame rate measurement
};
