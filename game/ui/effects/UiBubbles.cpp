/*
 * Spawns small bubbles at random intervals, lets them sway upward and pops them near the top of
 * the region. Update drives it all: it spawns at most one bubble a frame, moves the live ones and
 * recycles those that Move reports as finished. Images of finished bubbles are hidden and pooled,
 * and Spawn resets whatever the previous run changed on them.
 */
#include "game/ui/effects/UiBubbles.h"

#include "engine/base/Random.h"
#include "engine/ui/Image.h"
#include "game/ui/Ui.h"
#include "game/ui/effects/UiFx.h"

#include <cmath>

void UiBubbles::Recycle(const Bubble& bubble) {
    if (!bubble.Shown) return;
    bubble.Shown->Object().SetActive(false);
    pool.push_back(bubble.Shown);
}

void UiBubbles::Spawn() {
    Bubble bubble;
    if (pool.empty()) {
        bubble.Shown = Ui::CreateImage("Bubble", *Object().Get<RectTransform>(), UiArt::Bubble(), Tint, {});
    } else {
        bubble.Shown = pool.back();
        pool.pop_back();
        // The pooled image may have been destroyed in the meantime. Its entry is dropped, and this
        // turn brings no bubble.
        if (!bubble.Shown) return;
    }
    bubble.Size = Random::Range(7.0f, 13.0f);
    bubble.X = Random::Range(-Region.x, Region.x);
    // The bubble starts with its top at the lower edge of the region, measured at full size.
    bubble.Y = -bubble.Size / 2 - Region.y;
    bubble.Speed = Random::Range(16.0f, 26.0f);
    bubble.Sway = Random::Range(2.0f, 5.0f);
    bubble.Phase = 6 * Random::Value();
    bubble.Shown->SetTint(Tint);
    bubble.Shown->Rect().SetSizeDelta(Vec2(bubble.Size));
    bubble.Shown->Rect().SetPosition({bubble.X, bubble.Y});
    bubble.Shown->Rect().SetScale(0.5f);
    bubble.Shown->Object().SetActive(true);
    bubbles.push_back(bubble);
}

bool UiBubbles::Move(Bubble& bubble, float dt) {
    if (!bubble.Shown) return false;
    RectTransform& rect = bubble.Shown->Rect();
    if (bubble.Pop < 0) {
        bubble.Phase += 3 * dt;
        bubble.Y += bubble.Speed * dt;
        rect.SetPosition({bubble.X + std::sin(bubble.Phase) * bubble.Sway, bubble.Y});
        // With a half height of 30, the scale is 0.5 at Y = -30, and reaches 1 at Y = -6.
        rect.SetScale(0.5f + 0.5f * Clamp01((bubble.Y + Region.y) / (0.8f * Region.y))); // bubbles grow while they rise
        if (bubble.Y > Region.y - 0.4f * bubble.Size) bubble.Pop = 0;
        return true;
    }
    // Popping takes 0.18 seconds, in which the bubble swells to 1.5 times its size and fades out.
    bubble.Pop += dt / 0.18f;
    rect.SetScale(1 + 0.5f * bubble.Pop);
    bubble.Shown->SetTint(Tint.WithAlpha(Tint.A * (1 - Clamp01(bubble.Pop))));
    return bubble.Pop < 1;
}

void UiBubbles::Update() {
    // When idle animations are off, the running bubbles vanish at once without popping.
    if (!UiFx::IdleAllowed()) {
        for (const Bubble& bubble : bubbles) Recycle(bubble);
        bubbles.clear();
        return;
    }
    const float dt = UiFx::FrameTime();
    timer -= dt;
    if (timer <= 0 && static_cast<int>(bubbles.size()) < Max) {
        timer = Interval * Random::Range(0.7f, 1.4f);
        Spawn();
    }
    std::erase_if(bubbles, [&](Bubble& bubble) {
        if (Move(bubble, dt)) return false;
        Recycle(bubble);
        return true;
    });
}
