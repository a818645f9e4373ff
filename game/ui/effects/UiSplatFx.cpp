/*
 * Plays a splash made of one growing shape and five drops that fly out and fall. Play sets up the
 * images and starting speeds, and Update moves, scales and fades them by a shared age until the
 * object destroys itself. Colours are computed from the stored tint each frame, so the fading does
 * not build up.
 */
#include "game/ui/effects/UiSplatFx.h"

#include "engine/base/Random.h"
#include "engine/ui/Image.h"
#include "game/ui/Ui.h"
#include "game/ui/effects/UiAnim.h"
#include "game/ui/effects/UiFx.h"

#include <cmath>

UiSplatFx& UiSplatFx::Play(RectTransform& parent, Color tint, float size) {
    RectTransform& rect = Ui::CreateRect("Splat", parent, {});
    rect.Object().MoveToBack();
    UiSplatFx& splat = rect.Object().Add<UiSplatFx>();
    splat.color = tint;
    splat.shape = Ui::CreateImage("Shape", rect, UiArt::Splat(), tint, {.Size = Vec2(size)});
    splat.shape->Rect().SetRotation(Random::Range(0.0f, 360.0f));
    float index = 0;
    for (Drop& drop : splat.drops) {
        const float angle = Tau * (index++ + 0.5f * Random::Value()) / static_cast<float>(splat.drops.size());
        // Dividing by the lifetime makes the speed fit the size: without gravity, a drop would
        // travel 0.9 to 1.5 sizes.
        drop.Velocity = Vec2(std::cos(angle), std::sin(angle)) * (Random::Range(0.9f, 1.5f) * size / Life);
        drop.Shown =
            Ui::CreateImage("Drop", rect, UiArt::SoftDot(), tint, {.Size = Vec2(Random::Range(0.16f, 0.26f) * size)});
    }
    return splat;
}

void UiSplatFx::Update() {
    constexpr float Gravity = 420; // gravity for the drops of a splash, in layout units per second squared
    const float dt = UiFx::FrameTime();
    time += dt;
    const float age = Clamp01(time / Life);
    if (shape) {
        // The shape grows from 0.45 to 1.7 times its size, fastest at the start.
        shape->Rect().SetScale(0.45f + 1.25f * UiAnim::EaseOutCubic(age));
        shape->SetTint(color.WithAlpha((1 - age) * color.A * 0.85f));
    }
    for (Drop& drop : drops) {
        if (!drop.Shown) continue;
        drop.Velocity.y -= Gravity * dt;
        drop.Position += drop.Velocity * dt;
        drop.Shown->Rect().SetPosition(drop.Position);
        drop.Shown->Rect().SetScale(1 - 0.6f * age);
        // Drops fade later than the shape: at half age they keep 75 percent of the tint's alpha,
        // the shape 42.5.
        drop.Shown->SetTint(color.WithAlpha((1 - age * age) * color.A));
    }
    if (age >= 1) Object().Destroy();
}

// A splash that was hidden halfway ends instead of resuming when its parent is shown again.
void UiSplatFx::Enabled() {
    // The time is still 0 when the component is first enabled, so a fresh splash passes.
    if (time > 0) Object().Destroy();
}
