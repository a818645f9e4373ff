#include "game/minigames/drops/DropGrabPlanner.h"

#include "engine/base/Random.h"
#include "game/core/BotBrain.h"
#include "game/core/NorbleBody.h"
#include "game/core/NorbleWorld.h"
#include "game/core/Plane.h"
#include "game/minigames/drops/DropGrabGame.h"

#include <algorithm>
#include <cmath>

std::unique_ptr<IBotPlanner> DropGrabGame::CreateBotPlanner(NorbleBody&) {
    return std::make_unique<DropGrabPlanner>(*this);
}

void DropGrabPlanner::Think(BotBrain& bot) {
    if (bot.Hesitating()) return bot.SetMoveMag(0.2f);
    const NorbleBody& body = bot.Body();
    NorbleBody* threat = bot.Threat();
    if (threat && bot.Dodge(threat, -body.Position, true)) return;

    NorbleBody* rival = RichRival(bot);
    if (rival && body.DashReady() && Random::Chance(bot.Aggression() * 0.55f)) {
        const Vec2 aim = rival->Position + rival->Velocity * 0.18f - body.Position;
        if (glm::length(aim) > 1.6f * body.Radius && bot.DashSafe(aim, false)) return;
    }
    if (!rival) rival = bot.NearestRival(4);
    if (bot.UseAbility(rival, Vec2(0.0f), threat != nullptr)) return;

    target = PickDrop(bot);
    if (!target) return bot.GoTo(Random::InCircle() * 2.5f, 0.6f);
    bot.GoTo(target->Position, 1);
    const float distance = Plane::Distance(target->Position, body.Position);
    if (distance > 3.2f && distance < 6.5f && body.DashReady() && Random::Chance(bot.Aggression() * 0.2f + 0.18f))
        bot.DashSafe(target->Position - body.Position, false);
}

void DropGrabPlanner::Steer(BotBrain& bot, float dt) {
    if (!target || target->State == DropState::Collected || target->State == DropState::Gone) return;
    const Vec2 way = target->Position - bot.Body().Position;
    if (Plane::LengthSquared(way) <= 0.01f || bot.Body().IsDashing()) return;
    bot.SetMoveDir(bot.MoveDir() + (glm::normalize(way) - bot.MoveDir()) * Clamp01(1 - std::exp(-8 * dt)));
}

NorbleBody* DropGrabPlanner::RichRival(const BotBrain& bot) const {
    NorbleBody* richest = nullptr;
    int most = 5;
    for (NorbleBody* other : bot.World().Norbles) {
        if (other == &bot.Body() || !other->Collides() || other->GhostTimer > 0) continue;
        if (Plane::Distance(other->Position, bot.Body().Position) > 3.4f || game->Score(*other) <= most) continue;
        most = game->Score(*other);
        richest = other;
    }
    return richest;
}

const DropField::Drop* DropGrabPlanner::PickDrop(const BotBrain& bot) const {
    const Vec2 position = bot.Body().Position;
    IArenaInfo& arena = *game->Arena();
    const DropField::Drop* best = nullptr;
    float most = 0;
    for (const DropField::Drop& drop : game->Field().Drops()) {
        if (!drop.OnGround() || !game->IsGround(drop.Position)) continue;
        const float distance = Plane::Distance(drop.Position, position);
        float weight = static_cast<float>(drop.Value) / (distance + 1.6f);
        const NorbleList& all = bot.World().Norbles;
        // Drops are worth less when someone else is much nearer.
        if (std::any_of(all.begin(), all.end(), [&](const NorbleBody* other) {
                return other != &bot.Body() && other->Collides()
                       && Plane::Distance(other->Position, drop.Position) < 0.75f * distance;
            }))
            weight *= 0.35f;
        if (Plane::Distance(drop.Position, arena.Center()) > arena.CurrentRadius() - 1.8f)
            weight *= 0.8f - 0.5f * Clamp01(bot.Caution());
        weight *= Random::Range(0.85f, 1.15f);
        if (weight <= most) continue;
        most = weight;
        best = &drop;
    }
    return best;
}
