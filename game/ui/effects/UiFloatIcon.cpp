/*
 * Animates an icon around its rest position by adding up a slow bob, an occasional jiggle, a press
 * spring and a pop spring. Attach derives the timing from the object's id, and Update writes
 * position and scale anew each frame, so outside changes to either are overwritten. Bobbing and
 * new jiggles need idle animations; presses and pops work without them.
 */
#include "game/ui/effects/UiFloatIcon.h"

#include "engine/base/Random.h"
#include "engine/ui/Image.h"
#include "game/ui/Ui.h"
#include "game/ui/effects/UiFx.h"

#include <cmath>

UiFloatIcon& UiFloatIcon::Attach(Image& icon, Vec2 rest, float amplitude) {
    UiFloatIcon& floating = icon.Object().Add<UiFloatIcon>();
    floating.Rest = rest;
    floating.Amplitude = amplitude;
    // Each icon gets its own timing, so that neighbours do not move in step.
    const std::uint32_t id = icon.Object().Id();
    // The three values read separate bits of the id. The first jiggle comes after 1.5 to 6.5
    // seconds, and a bob lasts 2.5 to 3.5 seconds.
    floating.nextJiggle = static_cast<float>((id >> 18) & 255) / 255 * 5 + 1.5f;
    floating.Period = static_cast<float>((id >> 10) & 255) / 255 + 2.5f;
    floating.Phase = static_cast<float>(id & 1023) / 1024 * Tau;
    return floating;
}

void UiFloatIcon::AddShadow(Vec2 rest, Vec2 size, float alpha) {
    // The shadow is a sibling of the icon, not a child, so it does not follow the icon's bobbing
    // and squashing.
    shadow = Ui::CreateImage("IconShadow", *Object().Get<RectTransform>()->ParentRect(), UiArt::SoftDot(),
                             {0.05f, 0.02f, 0.16f, alpha}, {.Position = rest, .Size = size});
    shadow->Object().SetSiblingIndex(Object().SiblingIndex());
    shadowAlpha = alpha;
}

void UiFloatIcon::Tap() {
    tapTime = 0.07f;
    press.Velocity += 12;
}

void UiFloatIcon::Pop(float strength) { pop.Velocity += 5 * Clamp(strength, 0.2f, 2); }

float UiFloatIcon::Jiggle(float dt) {
    jiggleTime += dt;
    // The countdown stands still while idle animations are off, but a jiggle that has begun still
    // plays out.
    if (UiFx::IdleAllowed() && (nextJiggle -= dt) <= 0) {
        jiggleTime = 0;
        nextJiggle = 4 + 4 * Random::Value();
        jiggleStrength = 0.025f + 0.015f * Random::Value();
    }
    // After 0.7 seconds the wobble has faded to exp(-3.5), about 3 percent, so cutting it off
    // there hardly shows.
    return jiggleTime < 0.7f ? std::sin(22 * jiggleTime) * std::exp(-5 * jiggleTime) * jiggleStrength : 0;
}

void UiFloatIcon::Update() {
    const float dt = UiFx::FrameTime();
    const bool idle = UiFx::IdleAllowed();
    if (idle) time = std::fmod(time + dt, Period); // the time wraps around, because the home screen may run for days
    const float bob = idle ? std::sin(Phase + time * Tau / Period) : 0;
    const float down = press.Step(pressed || tapTime > 0 ? 1.0f : 0.0f, 520, 16, dt);
    if (tapTime > 0) tapTime -= dt;
    const float swell = pop.Step(0, 260, 8, dt), jiggle = Jiggle(dt);

    RectTransform& rect = *Object().Get<RectTransform>();
    rect.SetPosition({Rest.x, Rest.y + bob * Amplitude - 3 * down});
    rect.SetScale({1 + 0.05f * down + jiggle + 0.04f * swell, 1 - 0.08f * down - jiggle - 0.04f * swell});
    if (!shadow) return;
    // Height runs from 0 at the lowest point to 1 at the highest, where the shadow shrinks to 0.88
    // and keeps 70 percent of its alpha.
    const float height = 0.5f * bob + 0.5f;
    shadow->Rect().SetScale(1 - 0.12f * height + 0.06f * down);
    shadow->SetTint(shadow->Tint().WithAlpha((1 - 0.3f * height) * shadowAlpha));
}

void UiFloatIcon::Disabled() {
    press = pop = {};
    pressed = false;
    tapTime = 0;
    RectTransform& rect = *Object().Get<RectTransform>();
    rect.SetPosition(Rest);
    rect.SetScale(1);
}
