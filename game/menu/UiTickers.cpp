/*
 * These components run an angle, a phase or a timer forward by UiFx::FrameTime in every Update and
 * pass the result to another component of the same object. UiShake rests until Begin starts it.
 */
#include "game/menu/UiTickers.h"

#include "engine/ui/Image.h"
#include "game/ui/effects/UiFx.h"
#include "game/ui/text/LocalizedText.h"

#include <cmath>

void UiSpinner::Update() {
    RectTransform& rect = *Object().Get<RectTransform>();
    rect.SetRotation(std::fmod(rect.Rotation() + Speed * UiFx::FrameTime(0.1f), 360.0f));
}

void UiPulse::Update() {
    if (!image) image = Object().Get<Image>();
    if (!image) return;
    if (!fullAlpha) fullAlpha = image->Tint().A;
    phase = std::fmod(phase + Speed * UiFx::FrameTime(0.1f), 2 * Pi);
    // With Amount 0.35 the factor goes from 1 at the top of the sine to 0.65 at its lowest point.
    image->SetTint(image->Tint().WithAlpha(*fullAlpha * (1 - Amount / 2 * (1 - std::sin(phase)))));
}

void UiShake::Begin(SceneObject& object) {
    UiShake& shake = object.GetOrAdd<UiShake>();
    // A second Begin during a shake keeps the old home; the present position is shifted and would
    // become permanent.
    if (shake.time < 0) shake.home = object.Get<RectTransform>()->Position();
    shake.time = 0;
}

void UiShake::Update() {
    constexpr float Duration = 0.4f, Width = 16, Swings = 3;
    if (time < 0) return;
    time += UiFx::FrameTime(0.1f);
    const float share = Clamp01(time / Duration);
    // At a share of 1 the offset is 0, so the shake ends at home.
    Object().Get<RectTransform>()->SetPosition(home + Vec2((1 - share) * std::sin(Tau * Swings * share) * Width, 0));
    if (share >= 1) time = -1;
}

void LiveTextRefresher::Update() {
    constexpr float Interval = 0.25f;
    timer -= UiFx::FrameTime(0.1f);
    if (timer > 0) return;
    timer = Interval;
    if (!text) text = Object().Get<LocalizedText>();
    if (text) text->Refresh();
}
