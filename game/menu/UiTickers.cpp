#include "game/menu/UiTickers.h"

#include "engine/ui/Image.h"
#include "game/ui/LocalizedText.h"
#include "game/ui/UiFx.h"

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
    image->SetTint(image->Tint().WithAlpha(*fullAlpha * (1 - Amount / 2 * (1 - std::sin(phase)))));
}

void LiveTextRefresher::Update() {
    constexpr float Interval = 0.25f;
    timer -= UiFx::FrameTime(0.1f);
    if (timer > 0) return;
    timer = Interval;
    if (!text) text = Object().Get<LocalizedText>();
    if (text) text->Refresh();
}
