/*
 * Decides what a bot does in each call of Think, depending on whether it holds a bomb. A holder
 * picks a victim, runs to where that victim will soon be and may dash. Other bots add up pushes
 * away from holders, the fence and rocks, and move along the sum, or stroll about when nobody
 * holds a bomb. The only state kept between calls is the point to stroll to.
 */
#include "game/minigames/hotpotato/HotPotatoPlanner.h"

#include "engine/base/Random.h"
#include "game/core/BotBrain.h"
#include "game/core/NorbleBody.h"
#include "game/core/NorbleWorld.h"
#include "game/core/Plane.h"
#include "game/minigames/hotpotato/HotPotatoGame.h"

#include <algorithm>

namespace {
// Distances that bots without a bomb keep from the fence and from rocks, in units.
constexpr float FenceMargin = 2.4f, RockMargin = 2;
constexpr float UrgentFuse = 4; // seconds left on the fuse from which on a bot hurries to pass its bomb on
} // namespace

HotPotatoPlanner::HotPotatoPlanner(const HotPotatoGame& played) : game(&played), wander(Random::InCircle() * 3.0f) {}

void HotPotatoPlanner::Think(BotBrain& bot) {
    if (game->Holds(bot.Body()))
        Chase(bot);
    else
        Flee(bot);
}

// Chooses whom a bot chases with its bomb: someone near, or with the fence behind them.
NorbleBody* HotPotatoPlanner::PickVictim(const BotBrain& bot) const {
    NorbleBody* best = nullptr;
    float least = 1e30f;
    for (NorbleBody* other : bot.World().Norbles) {
        if (other == &bot.Body() || !other->Collides() || other->GhostTimer > 0 || game->Holds(*other)) continue;
        // The lowest score wins. Someone 3 units away at the fence scores 3 - 1.2 = 1.8 and beats
        // someone 2 units away in the middle, who scores 2. The random part, up to 0.8, varies
        // close choices.
        const float score = Plane::Distance(other->Position, bot.Body().Position)
                            - 1.2f * glm::length(other->Position) / HotPotatoGame::FenceRadius
                            + Random::Range(0.0f, 0.8f);
        if (score >= least) continue;
        least = score;
        best = other;
    }
    return best;
}

void HotPotatoPlanner::Chase(BotBrain& bot) const {
    NorbleBody* victim = PickVictim(bot);
    if (!victim) return bot.GoTo(Vec2(0.0f), 0.6f);
    const NorbleBody& body = bot.Body();
    const float distance = Plane::Distance(victim->Position, body.Position);
    // Leads the target by distance / 9 seconds: 0.2 at 1.8 units, and at most 0.4 from 3.6 units
    // on.
    const Vec2 aim = victim->Position + victim->Velocity * Clamp(distance / 9, 0.05f, 0.4f);
    const Vec2 way = aim - body.Position;
    bot.RunTo(aim);
    if (bot.UseAbility(victim, way, false)) return;

    const bool urgent = game->FuseOf(body) < UrgentFuse;
    // With an aggression of 0.5, the chance per call is 0.6, or 0.9 when urgent.
    if (body.DashReady() && distance < (urgent ? 4.2f : 3.2f)
        && Random::Chance(0.4f + 0.4f * bot.Aggression() + (urgent ? 0.3f : 0)))
        bot.DashSafe(way, true);
}

void HotPotatoPlanner::Wander(BotBrain& bot) {
    // The small random chance also frees a bot from a point that it can't reach.
    if (Plane::Distance(wander, bot.Body().Position) < 0.8f || Random::Chance(0.05f))
        wander = Random::InCircle() * 3.5f;
    bot.GoTo(wander, 0.5f);
}

Vec2 HotPotatoPlanner::AwayFromWalls(Vec2 position) {
    // The limit is 7 - 2.4 = 4.6 units from the middle. At 5.6 the push inward is 2.2, and it
    // grows with the distance.
    const float fromMiddle = glm::length(position), limit = HotPotatoGame::FenceRadius - FenceMargin;
    Vec2 push{0.0f};
    if (fromMiddle > limit) push -= position / fromMiddle * (2.2f * (fromMiddle - limit));
    for (const Vec2 spot : HotPotatoGame::RockSpots) {
        const float distance = Plane::Distance(position, spot);
        // The lower bound of 0.2 prevents a division by zero at the center of a rock.
        if (distance < RockMargin) push += (position - spot) / std::max(0.2f, distance) * (RockMargin - distance);
    }
    return push;
}

void HotPotatoPlanner::Flee(BotBrain& bot) {
    const NorbleBody& body = bot.Body();
    const Vec2 position = body.Position;
    Vec2 push{0.0f};
    NorbleBody* holder = nullptr;
    float nearest = 1e30f;
    for (NorbleBody* other : bot.World().Norbles) {
        if (other == &body || !other->Collides() || !game->Holds(*other)) continue;
        const Vec2 away = position - other->Position;
        // The push from a holder has strength 6 / distance, so 3 at 2 units. The lower bound keeps
        // it finite when two bodies overlap.
        const float distance = std::max(0.3f, glm::length(away));
        push += away / (distance * distance) * 6.0f;
        if (distance >= nearest) continue;
        nearest = distance;
        holder = other;
    }
    if (!holder) return Wander(bot);

    NorbleBody* threat = bot.Threat();
    if (threat && game->Holds(*threat) && bot.Dodge(threat, -position, true)) return;
    if (nearest < 2.4f && bot.UseAbility(holder, Normalized(position - holder->Position), true)) return;

    // Make the bot flee along the fence, not into it.
    push += AwayFromWalls(position);
    // Of the two directions along the fence, take the one that agrees with the push. Its weight
    // rises from 0 in the middle to 0.35 at the fence.
    Vec2 around = Normalized(Plane::Perpendicular(position));
    if (glm::dot(around, push) < 0) around = -around;
    const Vec2 way = Normalized(push) + around * (0.35f * glm::length(position) / HotPotatoGame::FenceRadius);
    bot.SetMoveDir(way);
    bot.SetMoveMag(nearest < 5 ? 1 : 0.6f);
    if (nearest < 2.2f && body.DashReady() && Random::Chance(0.3f + 0.4f * bot.Skill()) && holder->IsDashing())
        bot.DashSafe(way, false);
}
