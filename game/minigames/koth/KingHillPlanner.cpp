#include "game/minigames/koth/KingHillPlanner.h"

#include "engine/base/Random.h"
#include "game/core/BotBrain.h"
#include "game/core/NorbleBody.h"
#include "game/core/NorbleWorld.h"
#include "game/core/Plane.h"
#include "game/minigames/koth/KingHillGame.h"

void KingHillPlanner::Think(BotBrain& bot) {
    const HillZone& zone = game->Zone();
    const Vec2 position = bot.Body().Position;
    const bool early = zone.Announced && Random::Chance(0.25f + 0.5f * bot.Skill());
    const Vec2 hill = early ? zone.NextCenter() : zone.Center();

    NorbleBody* threat = bot.Threat();
    if (Plane::Distance(position, hill) >= HillZone::Radius && bot.Dodge(threat, hill - position, true)) return;
    if (NorbleBody* rival = RivalAt(bot, hill))
        PushOut(bot, hill, *rival, threat != nullptr);
    else
        HoldHill(bot, hill);
}

NorbleBody* KingHillPlanner::RivalAt(const BotBrain& bot, Vec2 hill) {
    NorbleBody* nearest = nullptr;
    float least = 1e30f;
    for (NorbleBody* other : bot.World().Norbles) {
        if (other == &bot.Body() || !other->Collides() || other->GhostTimer > 0) continue;
        if (Plane::Distance(other->Position, hill) > HillZone::Radius + 0.6f) continue;
        const float distance = Plane::Distance(other->Position, bot.Body().Position);
        if (distance >= least) continue;
        least = distance;
        nearest = other;
    }
    return nearest;
}

void KingHillPlanner::HoldHill(BotBrain& bot, Vec2 hill) {
    const Vec2 way = hill - bot.Body().Position;
    const float distance = glm::length(way);
    if (distance < HillZone::Radius) return bot.GoTo(hill + Random::InCircle() * (0.35f * HillZone::Radius), 0.45f);
    bot.GoTo(hill, 1);
    if (distance > 4 && bot.Body().DashReady() && Random::Chance(0.25f + 0.2f * bot.Aggression()))
        bot.DashSafe(way, false);
}

// Pushes a rival from the middle of the circle outward.
void KingHillPlanner::PushOut(BotBrain& bot, Vec2 hill, NorbleBody& rival, bool threatened) {
    const NorbleBody& body = bot.Body();
    const Vec2 way = rival.Position - body.Position, fromHill = rival.Position - hill;
    const Vec2 outward = Normalized(Plane::LengthSquared(fromHill) > 0.01f ? fromHill : way);
    if (bot.UseAbility(&rival, Vec2(0.0f), threatened)) return;

    const float distance = glm::length(way);
    const bool drivesOut = glm::dot(outward, Normalized(way)) > 0.55f * bot.Skill() - 0.2f;
    if (body.DashReady() && distance < 3.4f && distance > 1.7f * body.Radius && drivesOut
        && Random::Chance(0.35f + 0.5f * bot.Aggression()) && bot.DashSafe(way + rival.Velocity * 0.15f, true))
        return;
    bot.GoTo(rival.Position - outward * 1.5f, 1);
}
