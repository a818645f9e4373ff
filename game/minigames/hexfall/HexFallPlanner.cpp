#include "game/minigames/hexfall/HexFallPlanner.h"

#include "engine/base/Random.h"
#include "game/core/BotBrain.h"
#include "game/core/NorbleBody.h"
#include "game/core/NorbleWorld.h"
#include "game/core/Plane.h"
#include "game/minigames/hexfall/HexFallGame.h"

namespace {
constexpr float ProbeStep = 0.95f, Shyness = 3.8f; // units
constexpr int Probes = 4, Directions = 12;
} // namespace

HexFallPlanner::HexFallPlanner(const HexFallGame& played)
    : game(&played), heading(Plane::OfAngle(Random::Range(0.0f, Tau))) {}

void HexFallPlanner::Think(BotBrain& bot) {
    const Vec2 position = bot.Body().Position;
    NorbleBody* threat = bot.Threat();
    if (bot.Dodge(threat, -position, false) || Shove(bot)) return;
    if (threat && bot.UseAbility(nullptr, Vec2(0.0f), true)) return;

    const Vec2 toMiddle = Normalized(SoundMiddle() - position);
    float best = -1e30f;
    Vec2 way = heading;
    for (int direction = 0; direction < Directions; ++direction) {
        const float angle = static_cast<float>(direction) * Tau / Directions + Random::Range(-0.15f, 0.15f);
        const float score = Rate(bot, Plane::OfAngle(angle), toMiddle);
        if (score <= best) continue;
        best = score;
        way = Plane::OfAngle(angle);
    }
    heading = way;
    bot.SetMoveDir(way);
    bot.SetMoveMag(best < 0 ? 1 : 0.75f + 0.25f * bot.Skill());
}

void HexFallPlanner::Steer(BotBrain& bot, float) {
    if (bot.MoveMag() < 0.6f) bot.SetMoveMag(0.6f);
}

// Dashes into a rival that has water behind it, provided that the bot itself ends up on a stone.
bool HexFallPlanner::Shove(BotBrain& bot) const {
    NorbleBody& body = bot.Body();
    const NorbleBody* rival = bot.NearestRival(2.6f);
    if (!rival || !body.DashReady() || bot.Aggression() <= 0.6f || !Random::Chance(0.12f)) return false;
    const Vec2 direction = Normalized(rival->Position - body.Position);
    const float distance = Plane::Distance(rival->Position, body.Position);
    const HexTiles& floor = game->Floor();
    if (distance <= 1.6f * body.Radius || floor.Safety(rival->Position + direction * 1.3f) > 0.05f
        || floor.Safety(body.Position + direction * (distance - 0.6f)) <= 0 || !body.TryDash(direction))
        return false;
    bot.SetMoveDir(direction);
    bot.SetMoveMag(1);
    return true;
}

Vec2 HexFallPlanner::SoundMiddle() const {
    Vec2 sum{0.0f};
    int count = 0;
    for (const HexTile& tile : game->Floor().All()) {
        if (tile.State != TileState::Solid) continue;
        sum += tile.Center;
        ++count;
    }
    return count > 0 ? sum / static_cast<float>(count) : sum;
}

float HexFallPlanner::Rate(const BotBrain& bot, Vec2 direction, Vec2 toMiddle) const {
    const Vec2 position = bot.Body().Position;
    float score = 0.9f * glm::dot(direction, toMiddle) + 0.8f * glm::dot(direction, heading);
    for (int probe = 1; probe <= Probes; ++probe) {
        const float safety = game->Floor().Safety(position + direction * (ProbeStep * static_cast<float>(probe)));
        if (safety <= 0) {
            score -= probe == 1 ? 12 : 4 / static_cast<float>(probe);
            break;
        }
        score += probe == 1 ? 1.6f * safety : safety;
    }
    for (const NorbleBody* other : bot.World().Norbles) {
        if (other == &bot.Body() || !other->Collides()) continue;
        const Vec2 way = other->Position - position;
        const float distance = glm::length(way);
        if (distance > 0.01f && distance < Shyness)
            score -= (Shyness - distance) * glm::dot(direction, way / distance) * (bot.Caution() + 0.6f);
    }
    return score;
}
