/*
 * Keeps the state of the shrinking island: which ring is the outermost one standing, what happens
 * to each ring and how far the ground reaches. Until ResetArena, the outer index moves inward
 * only, and SetRadius passes each new radius on to the shore. Tick takes the ground away in sudden
 * death, whereas Update lets falling rings age until they are gone.
 */
#include "game/minigames/sumo/SumoArena.h"

#include "engine/base/Clock.h"
#include "engine/scene/SceneObject.h"
#include "game/minigames/sumo/SumoArenaLook.h"
#include "game/scene/FxKit.h"
#include "game/scene/Ground.h"
#include "game/scene/SceneEnvironment.h"

#include <algorithm>

SumoArena::SumoArena() {
    if (!SceneEnvironment::Instance()) return;
    Object().Add<SumoArenaLook>(*this);
    MoveShore();
}

// With ring 0 under warning this gives 6.5, although the ground still reaches 7.5.
float SumoArena::SafeRadius() const {
    return IsWarning() && CanShrink() ? RingRadii[static_cast<std::size_t>(outer) + 1] : currentRadius;
}

void SumoArena::SetRadius(float radius) {
    currentRadius = radius;
    MoveShore();
}

void SumoArena::MoveShore() const {
    if (SceneEnvironment* environment = SceneEnvironment::Instance())
        environment->SetIslandCircle(Ground::ToPlane(Object().WorldPosition()), currentRadius);
}

void SumoArena::ResetArena() {
    rings = {};
    outer = 0;
    suddenDeath = false;
    suddenDropTimer = 0;
    SetRadius(RingRadii[0]);
}

void SumoArena::BeginWarning() {
    if (CanShrink()) rings[static_cast<std::size_t>(outer)].State = Ring::State::Warning;
}

void SumoArena::EndWarning() {
    if (IsWarning()) rings[static_cast<std::size_t>(outer)].State = Ring::State::Standing;
}

void SumoArena::DropOuterRing() {
    if (!CanShrink()) return;
    const auto dropped = static_cast<std::size_t>(outer++);
    rings[dropped] = {Ring::State::Falling};
    // The radius shrinks at once, from 7.5 to 6.5 for ring 0, while the ring itself is still
    // falling.
    SetRadius(RingRadii[dropped + 1]);
    FxKit::RingSplash(Object().WorldPosition(), RingRadii[dropped]);
}

void SumoArena::StartSuddenDeath() {
    suddenDeath = true;
    // With the timer at zero, a ring falls on the next Tick instead of after a full interval.
    suddenDropTimer = 0;
}

void SumoArena::Tick(float dt) {
    if (!suddenDeath) return;
    if (!CanShrink()) {
        SetRadius(std::max(currentRadius - SuddenDeathShrinkSpeed * dt, 0.0f));
        return;
    }
    suddenDropTimer -= dt;
    if (suddenDropTimer > 0) return;
    DropOuterRing();
    suddenDropTimer = SuddenDeathDropInterval;
}

void SumoArena::Update() {
    for (Ring& ring : rings) {
        if (ring.State != Ring::State::Falling) continue;
        ring.FallTime += Clock::Delta();
        if (ring.FallTime >= RingFallTime) ring.State = Ring::State::Gone;
    }
}
