// How bots fight on a round arena: stay inside, get behind a victim, push it out, and dodge attacks.

#include "engine/base/Random.h"
#include "game/core/BotBrain.h"
#include "game/core/NorbleBody.h"
#include "game/core/NorbleWorld.h"
#include "game/core/Plane.h"

#include <algorithm>
#include <cmath>

void BotBrain::KeepInside() {
    const Vec2 way = arena->Center() - self->Position;
    const float distance = glm::length(way);
    // A rushing bot turns back 2 units before the edge, others only 0.45 units before it. In a
    // safe radius of 8, that is at 6 and 7.55 units from the centre.
    if (distance > 0.01f && distance > arena->SafeRadius() - (self->Rushing() ? 2.0f : 0.45f)) Steer(way, 1);
}

void BotBrain::ThinkSumo() {
    if (Hesitating()) {
        moveMag = 0.15f;
        return;
    }
    // A lapse of attention, at skill 0.5 in 2% of the thoughts. The direction stays, so the bot
    // drifts on slowly.
    if (Random::Chance((1 - skill) * 0.04f)) {
        idleTimer = Random::Range(0.2f, 0.6f);
        moveMag = 0.1f;
        return;
    }
    const Vec2 fromCenter = self->Position - arena->Center();
    const float distance = glm::length(fromCenter);
    // At the very centre no direction leads outward, so +y stands in and the vector keeps length
    // 1.
    const Footing footing{arena->Center(), arena->SafeRadius(), distance > 0.01f ? fromCenter / distance : Vec2(0, 1),
                          distance, 1 + 1.3f * caution};
    // The order sets the priorities: an ability first, then saving itself from the edge, then
    // dodging, and only then attacking.
    if (ThinkAbility(footing)) return;
    if (footing.NearEdge()) return RetreatFromEdge(footing);
    if (DodgeSumoThreat(footing)) return;

    if (!target || !target->Collides() || retargetTimer <= 0) PickTarget(footing);
    if (!target) return Wander(footing.Center, 0.5f * footing.Radius, 0.6f);

    // The direction in which the victim should be pushed.
    const Vec2 outward = target->Position - footing.Center;
    // Pushing away from the centre is the shortest way out. A victim within 0.2 units of the
    // centre has no clear way out, so it is pushed straight away from the bot.
    const Vec2 away = Normalized(Plane::LengthSquared(outward) > 0.04f ? outward : target->Position - self->Position);
    if (!AttackTarget(footing, away)) ApproachFromBehind(footing, away);
}

void BotBrain::RetreatFromEdge(const Footing& footing) {
    const float sideways = Random::Range(-0.4f, 0.4f);
    Steer(sideways * Plane::Perpendicular(footing.Outward) - footing.Outward, 1);
    const bool slidingOut = footing.ToEdge() < 0.55f && glm::dot(self->Velocity, footing.Outward) > 1.5f;
    // Calls the body directly instead of AttackDash, so that the opening grace doesn't hold back a
    // rescue.
    if (slidingOut && Random::Chance(0.35f + 0.6f * skill)) self->TryDash(-footing.Outward);
}

bool BotBrain::DodgeSumoThreat(const Footing& footing) {
    const NorbleBody* threat = FindThreat(self->Position);
    if (!threat || !Random::Chance(0.3f + 0.6f * skill)) return false;
    Steer(Sidestep(*threat, -footing.Outward), 1);
    // Dashes along moveDir, which the Steer above has just set to the sidestep.
    if (Plane::Distance(threat->Position, self->Position) < 2.4f && Random::Chance(0.5f * skill)) AttackDash(moveDir);
    return true;
}

void BotBrain::PickTarget(const Footing& footing) {
    target = nullptr;
    float best = -1e30f;
    for (NorbleBody* other : world->Norbles) {
        if (other == self || !other->Collides()) continue;
        const float nearEdge = Plane::Distance(other->Position, footing.Center) / std::max(footing.Radius, 1.0f);
        // Prefers victims that are near the edge and near the bot. With aggression 0.5, a victim
        // at the edge gains 1.1 over one at the centre, as much as being about 1.8 units closer.
        // The random part varies the choice.
        const float score = Random::Range(0.0f, 1.2f) + 2.2f * aggression * nearEdge
                            - 0.6f * Plane::Distance(other->Position, self->Position);
        if (score <= best) continue;
        best = score;
        target = other;
    }
    retargetTimer = Random::Range(1.8f, 4.0f);
}

bool BotBrain::IsDashSafe(const Footing& footing, Vec2 aim, float distanceToTarget) const {
    const float reach = distanceToTarget < 2.2f ? 2.0f : 3.6f;
    return Plane::Distance(self->Position + aim * reach, footing.Center) < footing.Radius - 0.35f;
}

bool BotBrain::AttackTarget(const Footing& footing, Vec2 away) {
    const Vec2 way = target->Position - self->Position;
    const float distance = glm::length(way);
    if (distance >= 3.4f || !self->DashReady() || distance <= 1.8f * self->Radius) return false;
    const bool impulsive = Random::Chance(0.18f * aggression);
    // The bot must stand roughly behind the victim, and skilled bots are stricter: at skill 0.5
    // the push may be off by about 63 degrees. An impulsive attack skips this test.
    if (!impulsive && glm::dot(away, way / distance) <= 0.2f + 0.5f * skill) return false;

    // Aims where the victim will be in 0.18 s: at speed 5, that is 0.9 units ahead of it.
    const Vec2 aim = Misaimed(Normalized(way + target->Velocity * 0.18f), 22);
    if (!IsDashSafe(footing, aim, distance) && Random::Value() <= 0.55f + 0.45f * skill) return false;
    // The result isn't needed: if the dash is held back, the bot still runs at the victim.
    AttackDash(aim);
    Steer(aim, 1);
    return true;
}

void BotBrain::ApproachFromBehind(const Footing& footing, Vec2 away) {
    const Vec2 position = self->Position;
    const Vec2 way = target->Position - position;
    const float distance = glm::length(way);
    const Vec2 toTarget = distance > 0.001f ? way / distance : Vec2(1, 0);

    // A spot 1.3 to 2 units from the victim, opposite to the push direction.
    Vec2 goal = target->Position - away * (1.5f + Random::Range(-0.2f, 0.5f));
    // Keeps the spot out of the zone where RetreatFromEdge would take over, but at least 0.5 units
    // wide on a small arena.
    const float limit = std::max(0.5f, footing.Radius - footing.Margin);
    if (Plane::Distance(goal, footing.Center) > limit)
        goal = footing.Center + Normalized(goal - footing.Center) * limit;

    Vec2 path = goal - position;
    // The victim is in the way if it is closer than the goal and within 60 degrees of the path.
    if (distance < glm::length(path) && glm::dot(toTarget, Normalized(path)) > 0.5f) {
        // The victim blocks the path, so go around it on the side that is closer to the centre.
        Vec2 around = Plane::Perpendicular(toTarget);
        if (glm::dot(around, footing.Center - position) < 0) around = -around;
        path = around * 1.6f + path * 0.35f;
    }
    // Slows down over the last 0.7 units, and bolder bots run faster: the top magnitude is 0.875
    // at aggression 0.5.
    Steer(path, std::min(1.0f, glm::length(path) / 0.7f) * (0.75f + 0.25f * aggression));
}
