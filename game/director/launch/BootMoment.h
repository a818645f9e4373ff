#pragma once

#include "engine/base/Math.h"

enum class BootStage { Splash, Loading, NamePick, Revealing, Done };

// Where the launch screen is. Each of its parts moves by this, once a frame.
struct BootMoment {
    BootStage Stage = BootStage::Splash;
    float Time = 0, StageTime = 0; // seconds since the screen was built, and since the stage began
    float Step = 0;                // seconds of this frame
    Vec2 Shake{0.0f};              // what stands on the ground is off its place, layout units
    bool HasCard = false;          // the player was asked for a name
};
