/*
 * Caches whether idle animations may run, and supplies a capped frame time for menu animations.
 */
#include "game/ui/effects/UiFx.h"

#include "engine/base/Clock.h"
#include "engine/base/Statics.h"
#include "game/diagnostics/Performance.h"

#include <algorithm>

namespace {
bool hooked = false, allowed = true;
const Statics::Entry reset{&UiFx::ResetStatics};

void Apply() { allowed = Performance::Tier() != QualityTier::Low; }
} // namespace

bool UiFx::IdleAllowed() {
    // The first question subscribes to quality changes and reads the current tier, so later calls
    // return just the cached flag.
    if (!hooked) {
        hooked = true;
        Performance::Changed.Add(Apply);
        Apply();
    }
    return allowed;
}

float UiFx::FrameTime(float most) { return std::min(Clock::UnscaledDelta(), most); }

void UiFx::ResetStatics() {
    hooked = false;
    allowed = true;
}
