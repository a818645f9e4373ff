/*
 * Composes the looks of a pass and an explosion from short-lived particles. A pass is one spark;
 * an explosion layers sparks, smoke, flames, one big puff and a ring on the ground. Nothing is
 * stored between calls.
 */
#include "game/minigames/hotpotato/BombEffects.h"

#include "engine/base/Random.h"
#include "game/scene/FxKit.h"
#include "game/scene/Ground.h"
#include "game/scene/RingEffect.h"

#include <cmath>

using Random::Range;

void BombEffects::Passed(Vec3 bomb) { FxKit::Spark(bomb + Up * 0.5f, Up * 2.0f, 0.9f, 0.25f, {2.2f, 1.6f, 0.6f}); }

void BombEffects::Exploded(Vec3 bomb, Vec2 ground, float reach) {
    if (!FxKit::Ready()) return;
    for (int spark = 0; spark < 40; ++spark) {
        Vec3 way = Random::OnSphere();
        // Folds the lower half of the sphere upward, so that no spark flies into the ground.
        way.y = std::abs(way.y);
        const float speed = Range(4.0f, 11.0f), size = Range(0.25f, 0.6f), life = Range(0.25f, 0.5f);
        FxKit::Spark(bomb, way * speed, size, life, Range(0, 2) == 0 ? Color(3, 2, 0.6f) : Color(3, 0.9f, 0.3f));
    }
    for (int puff = 0; puff < 14; ++puff) {
        Vec3 way = Random::OnSphere();
        // The added 0.2 makes even sideways smoke rise a little.
        way.y = std::abs(way.y) * 0.6f + 0.2f;
        const float speed = Range(1.0f, 2.5f), size = Range(1.2f, 2.2f);
        FxKit::Puff(bomb + way * 0.5f, way * speed, size, Range(0.8f, 1.3f), {0.35f, 0.32f, 0.36f, 0.8f});
    }
    for (int flame = 0; flame < 12; ++flame) {
        Vec3 way = Random::OnSphere();
        way.y = std::abs(way.y);
        const float speed = Range(1.5f, 4.0f), size = Range(1.3f, 2.2f);
        FxKit::Puff(bomb + way * 0.4f, way * speed, size, Range(0.3f, 0.55f),
                    flame % 2 == 0 ? Color(1, 0.5f, 0.12f) : Color(1, 0.8f, 0.25f));
    }
    FxKit::Puff(bomb, Up, 3.2f, 0.25f, {2.5f, 2, 1.2f, 0.9f});
    // The ring is drawn at the ground point, not at the bomb, which may be above a head. Its size
    // follows the blast's reach plus one unit.
    RingEffect::Spawn(Ground::ToWorld(ground, 0.06f), 0.4f, reach + 1, 0.45f, 0.5f, {1, 0.85f, 0.55f, 0.95f}, 10,
                      SortOrder::Effects);
}
