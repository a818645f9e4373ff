#include "game/minigames/drops/DropSplashes.h"

#include "engine/base/Random.h"
#include "game/scene/FxKit.h"
#include "game/scene/Ground.h"
#include "game/scene/RingEffect.h"
#include "game/scene/sound/Sfx.h"

using Random::Range;

void DropSplashes::Collected(const DropField::Drop& drop) {
    if (!FxKit::Ready()) return;
    const Color color = drop.IsGolden() ? Color(2.2f, 1.8f, 0.6f) : Color(1.4f, 2, 2.4f);
    for (int spark = drop.IsGolden() ? 10 : 5; spark > 0; --spark) {
        const float x = Range(-1.5f, 1.5f), y = Range(1.5f, 3.5f), z = Range(-1.5f, 1.5f);
        const float size = Range(0.18f, 0.32f);
        FxKit::Spark(drop.Air + Up * 0.4f, {x, y, z}, size, Range(0.25f, 0.45f), color);
    }
}

void DropSplashes::Landed(const DropField::Drop& drop) {
    if (!FxKit::Ready()) return;
    const Vec3 place = Ground::ToWorld(drop.Position, 0.05f);
    const Color color = drop.IsGolden() ? Color(1, 0.85f, 0.3f) : Color(0.55f, 0.85f, 1);
    for (int droplet = 0; droplet < 7; ++droplet) {
        const Vec2 way = Normalized(Random::InCircle());
        const float x = way.x * Range(1.0f, 2.4f), y = Range(2.0f, 3.6f), z = way.y * Range(1.0f, 2.4f);
        const float size = Range(0.06f, 0.12f);
        FxKit::Drop(place + Up * 0.1f, {x, y, z}, size, Range(0.35f, 0.55f), color);
    }
    RingEffect::Spawn(place, 0.15f, 0.75f, 0.08f, 0.35f, Color::White.WithAlpha(0.6f), 0, SortOrder::Effects);
}

void DropSplashes::DriedUp(const DropField::Drop& drop) {
    FxKit::Puff(Ground::ToWorld(drop.Position, 0.3f), Up * 0.5f, 0.6f, 0.5f, {0.8f, 0.92f, 1, 0.6f});
}

void DropSplashes::FellIntoWater(const DropField::Drop& drop) {
    const Vec3 place = Ground::ToWorld(drop.Position);
    FxKit::Splash(place, 0.35f, {0.6f, 0.85f, 1});
    Sfx::PlayAt(SfxId::SplashSmall, place, 0.3f, Sfx::Vary(140));
}
