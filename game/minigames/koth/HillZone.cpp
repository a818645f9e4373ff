/*
 * Moves the circle between its spots: HopTo starts a hop, Tick advances it, and while it lasts
 * Contains refuses all points, so nobody can stand inside.
 */
#include "game/minigames/koth/HillZone.h"

#include "engine/base/Random.h"
#include "game/core/Plane.h"
#include "game/scene/FxKit.h"
#include "game/scene/Ground.h"
#include "game/scene/RingEffect.h"
#include "game/scene/sound/Sfx.h"

#include <algorithm>
#include <cmath>

namespace {
constexpr float HopHeight = 1.4f;
constexpr float RimTolerance = 0.05f; // distance beyond the circle's radius that still counts as inside

void ShowArrival(Vec2 center) {
    RingEffect::Spawn(Ground::ToWorld(center, 0.05f), 0.6f * HillZone::Radius, 1.6f * HillZone::Radius, 0.25f, 0.5f,
                      {1, 0.9f, 0.5f, 0.9f}, 8, SortOrder::Effects);
    FxKit::Confetti(Ground::ToWorld(center), HillZone::Radius, 30);
    Sfx::PlayAt(SfxId::Celebrate, Ground::ToWorld(center), 0.6f);
}
} // namespace

float HillZone::Height() const { return Hops() ? std::sin(hop * Pi) * HopHeight : 0; }

bool HillZone::Contains(Vec2 point) const { return !Hops() && Plane::Distance(point, center) < Radius + RimTolerance; }

void HillZone::Reset() {
    *this = {};
    NextSpot = Random::Range(1, SpotCount); // not the middle, where the circle starts
}

void HillZone::HopTo(int spot) {
    Spot = spot;
    Announced = false;
    // Starts from the current center, not from the old spot, so a hop that interrupts another one
    // doesn't jump.
    from = center;
    hop = 0;
}

void HillZone::Tick(float dt) {
    if (!Hops()) return;
    hop = std::min(1.0f, hop + dt / HopTime);
    // Eases in and out: a quarter of the time covers only about 0.16 of the way.
    const float eased = hop * hop * (3 - 2 * hop);
    center = from + (Spots[static_cast<std::size_t>(Spot)] - from) * eased;
    // True just once per hop, in the tick that reaches 1, since later ticks return early.
    if (!Hops()) ShowArrival(center);
}
