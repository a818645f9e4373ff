/*
 * Moves a widget along a sine wave around its starting position and tilts it with a slower one, as
 * long as idle animation is allowed.
 */
#include "game/screens/UiBob.h"

#include "game/ui/effects/UiFx.h"

#include <cmath>

UiBob& UiBob::Attach(RectTransform& rect, float amplitude, float phase) {
    UiBob& bob = rect.Object().Add<UiBob>();
    bob.Amplitude = amplitude;
    bob.Phase = phase;
    return bob;
}

void UiBob::Update() {
    constexpr float Tilt = 3; // how far the widget tilts to either side, in degrees
    if (!UiFx::IdleAllowed()) return;
    RectTransform& rect = *Object().Get<RectTransform>();
    // Stored once, before the first offset; reading it again would add the bob to itself and make
    // the widget drift.
    if (!home) home = rect.Position();
    Phase += Speed * UiFx::FrameTime(0.1f);
    rect.SetPosition(*home + Vec2(0, std::sin(Phase) * Amplitude));
    rect.SetRotation(std::sin(0.7f * Phase) * Tilt);
}
