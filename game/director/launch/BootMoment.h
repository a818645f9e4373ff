#pragma once

#include "engine/base/Math.h"

enum class BootStage { Splash, Loading, NamePick, Revealing, Done };

// The launch screen's stage and time, passed to each of its parts once a frame to animate them.
struct BootMoment {
    BootStage Stage = BootStage::Splash;
    float Time = 0, StageTime = 0; // seconds since the screen was built, and since the stage began
    float Step = 0;                // length of this frame in seconds
    Vec2 Shake{0.0f};              // offset of mascots and logo while the ground shakes, layout units
    bool HasCard = false;          // the card that asks for a name has been shown
};
