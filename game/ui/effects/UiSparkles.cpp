/*
 * Creates a ring of sparks that fly outward, grow, shrink and fade. Burst fixes the random path
 * and timing of each spark up front, and Show computes the look from elapsed time alone. Update
 * advances the sparks and destroys the whole object once none is left.
 */
#include "game/ui/effects/UiSparkles.h"

#include "engine/base/Random.h"
#include "engine/ui/Image.h"
#include "game/diagnostics/Performance.h"
#include "game/ui/Ui.h"
#include "game/ui/art/UiIcons.h"
#include "game/ui/effects/UiAnim.h"
#include "game/ui/effects/UiFx.h"

#include <algorithm>
#include <cmath>

UiSparkles& UiSparkles::Burst(RectTransform& parent, Vec2 place, int count, Color color, float radius) {
    RectTransform& rect = Ui::CreateRect("Sparkles", parent, {.Position = place});
    UiSparkles& burst = rect.Object().Add<UiSparkles>();
    // The budget scales the number of sparks but counts as at least 0.4. A count of 10 with a
    // budget of 0.2 gives 4 sparks, and there is always at least one.
    const float budget = std::max(0.4f, Performance::ParticleBudget());
    const int sparks = std::max(RoundToInt(static_cast<float>(count) * budget), 1);
    for (int index = 0; index < sparks; ++index) {
        // Each spark has its own slice of the circle and strays over at most 0.6 of it, so
        // neighbours never swap places or coincide.
        const float angle = Tau * (static_cast<float>(index) + 0.6f * Random::Value()) / static_cast<float>(sparks);
        const Vec2 direction{std::cos(angle), std::sin(angle)};
        Spark& spark = burst.sparks.emplace_back();
        spark.From = 0.25f * radius * direction;
        spark.To = radius * Random::Range(0.55f, 1.1f) * direction + Vec2(0, 0.15f * radius); // sparks drift upward
        spark.Delay = Random::Range(0.0f, 0.08f);
        spark.Life = Random::Range(0.45f, 0.7f);
        spark.Spin = Random::Range(-160.0f, 160.0f);
        spark.Shown = Ui::CreateImage("Spark", rect, UiIcons::Get(UiIcon::Sparkle), color,
                                      {.Position = spark.From, .Size = Vec2(Random::Range(14.0f, 26.0f))});
        // Scale 0 hides the spark until its delay is over and Show runs for the first time.
        spark.Shown->Rect().SetScale(0);
    }
    return burst;
}

void UiSparkles::Show(Spark& spark) {
    constexpr float Growing = 0.3f; // fraction of its life that a spark grows
    const float age = spark.Time / spark.Life;
    RectTransform& rect = spark.Shown->Rect();
    rect.SetPosition(spark.From + (spark.To - spark.From) * UiAnim::EaseOutCubic(age));
    // Both halves give 1 at age 0.3, so the change from growing to shrinking does not jump.
    rect.SetScale(age < Growing ? UiAnim::EaseOutBack(age / Growing, 2.5f) : (1 - age) / (1 - Growing));
    rect.SetRotation(spark.Spin * spark.Time);
    // Alpha stays full for the first half of the life; at age 0.75 it is 0.5.
    spark.Shown->SetTint(spark.Shown->Tint().WithAlpha(Clamp01(2 - 2 * age)));
}

void UiSparkles::Update() {
    const float dt = UiFx::FrameTime();
    bool alive = false;
    for (Spark& spark : sparks) {
        if (!spark.Shown || spark.Time >= spark.Life) continue;
        // Set before the spark can finish in this frame, so the burst is destroyed one update
        // after its last spark ends.
        alive = true;
        if (spark.Delay > 0) {
            spark.Delay -= dt;
            continue;
        }
        spark.Time += dt;
        if (spark.Time < spark.Life)
            Show(spark);
        else
            spark.Shown->Object().SetActive(false);
    }
    if (!alive) Object().Destroy();
}
