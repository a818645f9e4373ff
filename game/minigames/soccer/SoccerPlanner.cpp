/*
 * Steers the bots of a soccer match. Think gives each bot a role afresh on every call: one fixed
 * slot keeps the goal, and the others strike, support or defend depending on how many teammates
 * are nearer to the ball. Steer measures how long the ball has been lying in one place, and Strike
 * uses that time to free a stuck ball.
 */
#include "game/minigames/soccer/SoccerPlanner.h"

#include "engine/base/Random.h"
#include "game/core/BotBrain.h"
#include "game/core/NorbleBody.h"
#include "game/core/NorbleWorld.h"
#include "game/core/Plane.h"
#include "game/core/Pushable.h"
#include "game/minigames/soccer/SoccerGame.h"
#include "game/minigames/soccer/SoccerPitch.h"

#include <algorithm>

namespace {
constexpr int KeeperSlot = 3;
constexpr float WedgedTime = 2.5f; // seconds after which a ball that hardly moves counts as stuck

Vec2 OnField(Vec2 point) { return glm::clamp(point, -(SoccerPitch::Half - 1.0f), SoccerPitch::Half - 1.0f); }
} // namespace

std::unique_ptr<IBotPlanner> SoccerGame::CreateBotPlanner(NorbleBody&) {
    return std::make_unique<SoccerPlanner>(*this);
}

int SoccerPlanner::NearerMates(const BotBrain& bot) const {
    const NorbleBody& body = bot.Body();
    const Vec2 ball = game->Ball().Position;
    // The 0.4 favours the bot itself: at distance 3, a mate at 2.7 doesn't count as nearer. Two
    // players about equally close may therefore both strike, but they don't both hold back.
    const float own = Plane::Distance(body.Position, ball) - 0.4f;
    const NorbleList& all = bot.World().Norbles;
    return static_cast<int>(std::count_if(all.begin(), all.end(), [&](const NorbleBody* other) {
        return other != &body && other->Team == body.Team && other->Collides() && game->SlotOf(*other) != KeeperSlot
               && Plane::Distance(other->Position, ball) < own;
    }));
}

void SoccerPlanner::Think(BotBrain& bot) {
    if (game->Paused()) return bot.SetMoveMag(0);
    // Each call takes off a fixed 0.25, so an aim lasts for 6 to 12 calls. Keeping it for a while
    // stops the striker from changing direction on every call.
    aimTimer -= 0.25f;
    if (aimTimer <= 0) {
        aimTimer = Random::Range(1.5f, 3.0f);
        aimY = Random::Range(-1.1f, 1.1f) * (1 - 0.4f * bot.Skill());
    }
    const Vec2 goal = SoccerGame::AttackGoal(bot.Body().Team);
    if (game->SlotOf(bot.Body()) == KeeperSlot) return KeepGoal(bot, -goal);

    const Vec2 ball = game->Ball().Position;
    switch (NearerMates(bot)) {
    case 0:
        return Strike(bot, goal);
    case 1: { // a supporter stays ahead of the ball, to one side
        const float aside = bot.Body().Position.y >= ball.y ? 2.4f : -2.4f;
        return bot.GoTo(OnField(ball + (goal - ball) * 0.4f + Vec2(0, aside)), 0.85f);
    }
    default: // a defender stays between the ball and the team's own goal
        // This is 45% of the way from the own goal, which is -goal, to the ball. With goal (10, 0)
        // and the ball at the centre, the defender stands at (-5.5, 0).
        return bot.GoTo(OnField((ball + goal) * 0.45f - goal), 0.8f);
    }
}

// Restarts the count whenever the ball is 1 or more away from where it last came to rest. A pause
// restarts it too, so waiting for the kickoff doesn't make the ball count as stuck.
void SoccerPlanner::Steer(BotBrain&, float dt) {
    const Vec2 ball = game->Ball().Position;
    restTime += dt;
    if (!game->Paused() && Plane::Distance(ball, ballRest) < 1) return;
    ballRest = ball;
    restTime = 0;
}

void SoccerPlanner::KeepGoal(BotBrain& bot, Vec2 ownGoal) const {
    const NorbleBody& body = bot.Body();
    const Pushable& ball = game->Ball();
    const float forward = ownGoal.x > 0 ? -1.0f : 1.0f;
    const Vec2 way = ball.Position - body.Position;
    // The keeper stays on guard while the ball is far from the goal or already behind the keeper,
    // as running at it from the front would push it toward the own goal.
    if (way.x * forward <= -0.2f || Plane::Distance(ball.Position, ownGoal) >= 5) {
        constexpr float Reach = SoccerPitch::GoalHalf - 0.5f;
        // Follows the ball's height only partly, and at most 1.7 from the middle: a resting ball
        // at y = 4 gives 2.2, which is cut to 1.7.
        const float guard = Clamp(0.55f * ball.Position.y + 0.15f * ball.Velocity.y, -Reach, Reach);
        return bot.GoTo({ownGoal.x + 1.5f * forward, guard}, 0.9f);
    }
    bot.GoTo(ball.Position + Vec2(forward, 0), 1); // run through the ball to push it away
    if (bot.Body().DashReady() && glm::length(way) < 3 && Normalized(way).x * forward > 0.1f
        && Random::Chance(0.4f + 0.4f * bot.Skill()))
        bot.Body().TryDash(way);
}

void SoccerPlanner::Strike(BotBrain& bot, Vec2 goal) const {
    NorbleBody& body = bot.Body();
    const Vec2 ball = game->Ball().Position + game->Ball().Velocity * 0.25f; // where the ball will be in a moment
    const Vec2 aim = Normalized(Vec2(goal.x, aimY) - ball);
    const float reach = game->Ball().Radius + body.Radius;
    const Vec2 behind = ball - aim * (reach + 0.35f);
    const Vec2 toBall = ball - body.Position, toBehind = behind - body.Position;
    const float distance = glm::length(toBall);
    // The cosine between the way to the ball and the shot: 1 when the bot is directly behind the
    // ball, negative when it is on the goal's side. The test of the distance avoids a division by
    // zero.
    const float aligned = distance > 0.01f ? glm::dot(toBall / distance, aim) : 0;

    // Kick a ball that is wedged between boards and creatures, wherever it may go: it would stay there forever.
    if (restTime > WedgedTime && distance < 3.6f && body.TryDash(toBall)) return bot.SetMoveDir(toBall);
    if (aligned > 0.75f && glm::length(toBehind) < 1.8f) {
        bot.RunTo(ball + aim * 1.5f);
        if (body.DashReady() && distance < 3.6f && Random::Chance(0.45f + 0.35f * bot.Skill())) {
            // The bot's aiming error in degrees.
            const float error = Random::Range(-1.0f, 1.0f) * (1 - bot.Skill()) * 10;
            if (body.TryDash(BotBrain::Rotate(toBall / distance, error))) bot.SetMoveDir(toBall);
        }
        return;
    }
    if (bot.UseAbility(bot.NearestRival(2.6f), aim, bot.Threat() != nullptr)) return;

    Vec2 target = behind;
    if (aligned < 0 && distance < reach + 1.8f) { // the ball is in the way: go around it
        const Vec2 across = Plane::Perpendicular(aim);
        // Picks the side of the ball on which the bot already is, so that it doesn't cross the
        // ball's path and knock it backward.
        const float side = glm::dot(-toBall, across) >= 0 ? 1.0f : -1.0f;
        target = ball + across * (side * (reach + 0.9f)) - aim * 0.6f;
    }
    bot.RunTo(target);
    if (glm::length(toBehind) > 4.5f && body.DashReady() && Random::Chance(0.15f + 0.2f * bot.Aggression()))
        bot.DashSafe(toBehind, false);
}
