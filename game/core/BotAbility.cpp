// Decides when bots use their ability, both on round arenas and for planners of minigames.

#include "engine/base/Random.h"
#include "game/core/BotBrain.h"
#include "game/core/NorbleAbility.h"
#include "game/core/NorbleBody.h"
#include "game/core/NorbleWorld.h"
#include "game/core/Plane.h"

#include <algorithm>

namespace {
constexpr Vec2 NoAim{0.0f, 0.0f};

// Distances at which bots attack with a meteor or a gold rush.
struct ChargeRange {
    float Nearest, Farthest;
    float Overshoot; // how many units the bot runs past the victim
    float Lead;      // how many seconds ahead the bot predicts the victim's movement
};
constexpr ChargeRange MeteorRange{2.2f, 6.5f, 1.2f, 0.45f}, RushRange{1.2f, 4.5f, 2.0f, 0.2f};
} // namespace

bool BotBrain::ThinkAbility(const Footing& footing) {
    if (!self->AbilityReady() || self->Rushing() || Random::Value() > 0.45f + 0.5f * skill) return false;
    const Vec2 position = self->Position;
    const NorbleBody* threat = FindThreat(position);
    const auto threatWithin = [&](float distance) {
        return threat && Plane::Distance(threat->Position, position) < distance;
    };
    const bool slidingOut = footing.NearEdge() && glm::dot(self->Velocity, footing.Outward) > 1.5f;

    switch (self->Ability->Kind) {
    case AbilityKind::BounceWave:
        return (WaveWorthIt(footing) || threatWithin(2.3f)) && self->TryAbility(NoAim);
    case AbilityKind::BlackHole:
        return ThrowBlackHole(footing);
    case AbilityKind::IronBody:
        return (threatWithin(3.2f) || slidingOut) && self->TryAbility(NoAim);
    case AbilityKind::PearlShield:
        return (threatWithin(3.6f) || (footing.NearEdge() && NearestEnemy(position, 2.8f))) && self->TryAbility(NoAim);
    case AbilityKind::Meteor:
    case AbilityKind::GoldRush:
        return Charge(footing);
    case AbilityKind::WaterJet: {
        Vec2 aim;
        if (slidingOut || (footing.NearEdge() && threatWithin(3.0f)))
            aim = Normalized(Random::Range(-0.3f, 0.3f) * Plane::Perpendicular(footing.Outward) - footing.Outward);
        else if (threatWithin(2.4f))
            aim = Sidestep(*threat, -footing.Outward);
        else
            return false;
        self->TryAbility(aim); // uses the water jet to escape; if that fails, the bot still runs in this direction
        Steer(aim, 1);
        return true;
    }
    case AbilityKind::InkPool:
        return (threatWithin(3.0f) || NearestEnemy(position, 2.1f)) && self->TryAbility(NoAim);
    }
    return false;
}

// Whether to use the bounce wave: it must reach two enemies, or push one off the edge.
bool BotBrain::WaveWorthIt(const Footing& footing) const {
    int inReach = 0;
    for (const NorbleBody* other : world->Norbles) {
        if (other == self || !other->Collides()) continue;
        const Vec2 way = other->Position - self->Position;
        if (glm::length(way) > 0.9f * self->Ability->Stats().AbilityRadius) continue;
        const Vec2 outward = other->Position - footing.Center;
        const float fromCenter = glm::length(outward);
        const bool fartherOut = footing.Radius - fromCenter < 3.2f || fromCenter > footing.Distance + 0.5f;
        if (fartherOut && glm::dot(Normalized(way), Normalized(outward)) > 0.1f) return true;
        ++inReach;
    }
    return inReach >= 2;
}

bool BotBrain::ThrowBlackHole(const Footing& footing) {
    const NorbleStats& stats = self->Ability->Stats();
    for (const NorbleBody* other : world->Norbles) {
        if (other == self || !other->Collides()) continue;
        const Vec2 way = other->Position - self->Position;
        const Vec2 outward = other->Position - footing.Center;
        const float distance = glm::length(way);
        if (distance < 0.5f || distance > stats.AbilityExtra + 0.8f * stats.AbilityRadius) continue;
        if (Plane::LengthSquared(outward) <= 0.04f) continue;
        if (glm::dot(way / distance, Normalized(outward)) <= 0.4f * skill - 0.1f) continue;
        const Vec2 hole = other->Position + way / distance * (0.6f * stats.AbilityRadius);
        if (Plane::Distance(hole, footing.Center) < footing.Radius - 2.6f) continue;
        return self->TryAbility(Misaimed(way / distance, 12));
    }
    return false;
}

bool BotBrain::Charge(const Footing& footing) {
    const ChargeRange& range = self->Ability->Kind == AbilityKind::Meteor ? MeteorRange : RushRange;
    NorbleBody* victim = target && target->Collides() ? target.Get() : NearestEnemy(self->Position, 6.5f);
    if (!victim) return false;
    const Vec2 way = victim->Position - self->Position;
    const float distance = glm::length(way);
    if (distance < range.Nearest || distance > range.Farthest) return false;

    const Vec2 toVictim = way / distance;
    const Vec2 outward = victim->Position - footing.Center;
    const Vec2 out = Plane::LengthSquared(outward) > 0.04f ? Normalized(outward) : toVictim;
    if (glm::dot(toVictim, out) < 0.1f + 0.4f * skill) return false;
    const Vec2 landing = self->Position + toVictim * (distance + range.Overshoot);
    if (Plane::Distance(landing, footing.Center) > footing.Radius - 0.4f && Random::Chance(0.6f + 0.4f * skill))
        return false;

    target = victim;
    const Vec2 aim = Misaimed(Normalized(way + victim->Velocity * range.Lead), 18);
    if (!self->TryAbility(aim)) return false;
    Steer(aim, 1);
    return true;
}

bool BotBrain::UseAbility(NorbleBody* rival, Vec2 goal, bool threatened) {
    if (!self->AbilityReady() || self->Rushing() || Random::Value() > 0.4f + 0.5f * skill) return false;
    const NorbleStats& stats = self->Ability->Stats();
    const Vec2 position = self->Position;
    const float distance = rival ? Plane::Distance(position, rival->Position) : 99;
    const Vec2 toRival = rival && distance > 0.01f ? (rival->Position - position) / distance : Vec2(0.0f);
    const bool hasGoal = Plane::LengthSquared(goal) > 0.01f;
    const Vec2 toGoal = Normalized(goal);

    switch (self->Ability->Kind) {
    case AbilityKind::BounceWave: {
        const auto inReach = std::count_if(world->Norbles.begin(), world->Norbles.end(), [&](const NorbleBody* other) {
            return other != self && other->Collides() && (self->Team < 0 || other->Team != self->Team)
                   && Plane::Distance(position, other->Position) < 0.85f * stats.AbilityRadius;
        });
        return (inReach >= 2 || (inReach == 1 && threatened)) && self->TryAbility(NoAim);
    }
    case AbilityKind::BlackHole:
        return rival && distance > 0.8f && distance < stats.AbilityExtra + 0.7f * stats.AbilityRadius
               && self->TryAbility(Misaimed(toRival, 12));
    case AbilityKind::IronBody:
    case AbilityKind::PearlShield:
        return threatened && self->TryAbility(NoAim);
    case AbilityKind::Meteor:
        if (rival && distance > MeteorRange.Nearest && distance < MeteorRange.Farthest
            && PathSafe(position, toRival, distance + MeteorRange.Overshoot))
            return self->TryAbility(Normalized(rival->Position + rival->Velocity * MeteorRange.Lead - position));
        return !rival && hasGoal && PathSafe(position, toGoal, 6) && Random::Chance(0.5f) && self->TryAbility(toGoal);
    case AbilityKind::GoldRush:
        if (rival && distance > RushRange.Nearest && distance < RushRange.Farthest
            && PathSafe(position, toRival, distance + RushRange.Overshoot)) {
            target = rival;
            return self->TryAbility(toRival);
        }
        return hasGoal && PathSafe(position, toGoal, 5) && Random::Chance(0.5f) && self->TryAbility(toGoal);
    case AbilityKind::WaterJet: {
        const Vec2 way = hasGoal ? toGoal : threatened ? -toRival : Vec2(0.0f);
        return Plane::LengthSquared(way) > 0.01f && PathSafe(position, way, 4) && (threatened || Random::Chance(0.35f))
               && self->TryAbility(way);
    }
    case AbilityKind::InkPool:
        return (threatened || (rival && distance < 2.1f)) && self->TryAbility(NoAim);
    }
    return false;
}
