/*
 * Turns occasional decisions into smooth movement for one creature. Drive runs every frame, while
 * Think runs only when its timer ends and leaves its choice in moveDir and moveMag, which Drive
 * then blends into the body's move input. A bot with a planner leaves the decisions to it; the
 * others fight on an arena or stroll around their home. The remaining functions are tools for
 * these deciders: steering, dashing, finding rivals and dodging. GroundReflex comes after the
 * planner in a frame, so it can overrule a direction that leads off the ground.
 */
#include "game/core/BotBrain.h"

#include "engine/base/Clock.h"
#include "engine/base/Random.h"
#include "engine/base/Statics.h"
#include "game/core/NorbleAbility.h"
#include "game/core/NorbleBody.h"
#include "game/core/NorbleWorld.h"
#include "game/core/Plane.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace {
// How fast a bot's movement turns toward its wanted direction, per second.
constexpr float SteerRate = 7, PlannerSteerRate = 8, RushSteerRate = 40;

const Statics::Entry reset{&BotBrain::ResetStatics};

// The 16 directions in which a bot can look for a way, starting with +x.
const std::array<Vec2, 16>& Compass() {
    static const std::array<Vec2, 16> directions = [] {
        std::array<Vec2, 16> made;
        for (std::size_t point = 0; point < made.size(); ++point)
            made[point] = Plane::OfAngle(static_cast<float>(point) * Tau / 16);
        return made;
    }();
    return directions;
}
} // namespace

double BotBrain::OpeningGraceUntil = 0;
void BotBrain::ResetStatics() { OpeningGraceUntil = 0; }

BotBrain::BotBrain(NorbleBody& body, NorbleWorld& given, IArenaInfo* ground, BotMode how, float skillGiven)
    : self(&body),
      world(&given),
      arena(ground),
      mode(how),
      skill(Clamp01(skillGiven)),
      aggression(Random::Range(0.35f, 0.95f)),
      caution(Random::Range(0.3f, 0.9f)),
      home(body.Position),
      thinkTimer(Random::Range(0.1f, 0.4f)),
      wanderPoint(body.Position) {}

// Drive and Think go by the planner pointer, not by the mode, so a null planner gives a bot that
// strolls passively. The game may be null too, which is why Drive tests it before the ground
// reflex.
BotBrain::BotBrain(NorbleBody& body, NorbleWorld& given, Minigame* played, std::unique_ptr<IBotPlanner> head,
                   float skillGiven)
    : BotBrain(body, given, played ? played->Arena() : nullptr, BotMode::Planner, skillGiven) {
    game = played;
    planner = std::move(head);
    GroundSafety = true;
}

void BotBrain::SetMoveDir(Vec2 direction) {
    // Vectors shorter than 0.01 count as no direction, because normalizing a zero vector would
    // give NaN.
    moveDir = Plane::LengthSquared(direction) > 0.0001f ? glm::normalize(direction) : Vec2(0.0f);
}

void BotBrain::Steer(Vec2 direction, float magnitude) {
    SetMoveDir(direction);
    SetMoveMag(magnitude);
}

void BotBrain::Drive(float dt) {
    // A body that can't act gets a zero input, so that old input doesn't carry on, and forgets its
    // target. The timers stand still meanwhile.
    if (!self->CanAct()) {
        self->MoveInput = Vec2(0.0f);
        self->WantsThin = false;
        target = nullptr;
        return;
    }
    thinkTimer -= dt;
    retargetTimer -= dt;
    if (idleTimer > 0) idleTimer -= dt;
    if (thinkTimer <= 0) {
        // Skilled bots think more often: at skill 1 the pause is 0.12 s times 0.8 to 1.3, at skill
        // 0 it is 0.38 s times the same factor. The timer is set before Think.
        thinkTimer = Random::Range(0.8f, 1.3f) * (0.38f - 0.26f * skill);
        Think();
    }

    float rate = SteerRate;
    if (planner) {
        planner->Steer(*this, dt);
        // Must follow the planner's Steer, which could otherwise overwrite the correction in the
        // same frame.
        if (GroundSafety && game) GroundReflex();
        self->WantsThin = Thin;
        rate = PlannerSteerRate;
    } else {
        // A rushing bot follows its target every frame instead of waiting for the next thought.
        if (self->Rushing() && target && target->Collides()) {
            const Vec2 way = target->Position - self->Position;
            if (glm::length(way) > 0.1f) Steer(way, 1);
        }
        // Comes after the chase above, so that staying inside wins over following a victim to the
        // edge.
        if (mode == BotMode::Sumo && arena) KeepInside();
    }
    if (self->Rushing()) rate = RushSteerRate;
    self->MoveInput = Plane::MoveToward(self->MoveInput, moveDir * moveMag, rate * dt);
}

void BotBrain::Think() {
    if (planner) {
        // A lapse of attention: up to 3% per thought at skill 0, none at skill 1. The planner
        // still thinks during it and can ask Hesitating.
        if (!Hesitating() && Random::Chance((1 - skill) * 0.03f)) idleTimer = Random::Range(0.15f, 0.45f);
        planner->Think(*this);
    } else if (mode == BotMode::Sumo && arena) {
        ThinkSumo();
    } else {
        ThinkPassive();
    }
}

void BotBrain::ThinkPassive() {
    if (Hesitating()) {
        moveMag = 0;
    } else if (Random::Chance(0.25f)) {
        idleTimer = Random::Range(1.0f, 3.0f);
        moveMag = 0;
    } else {
        // A new point near home is chosen on arrival, or now and then before it, so that a bot
        // that can't reach its point doesn't try forever.
        if (Plane::Distance(self->Position, wanderPoint) < 0.6f || Random::Chance(0.1f))
            wanderPoint = home + Random::InCircle() * 2.5f;
        Steer(wanderPoint - self->Position, 0.35f);
    }
}

void BotBrain::Wander(Vec2 center, float radius, float speed) {
    if (Plane::Distance(self->Position, wanderPoint) < 0.5f || Random::Chance(0.05f))
        wanderPoint = center + Random::InCircle() * radius;
    Steer(wanderPoint - self->Position, speed);
}

// Functions that the minigames' bot planners call

Vec2 BotBrain::Rotate(Vec2 vector, float degrees) {
    // Positive angles turn +x toward +y: (1, 0) turned by 90 degrees becomes (0, 1).
    const float angle = Radians(degrees);
    const float cosine = std::cos(angle), sine = std::sin(angle);
    return {vector.x * cosine - vector.y * sine, vector.x * sine + vector.y * cosine};
}

Vec2 BotBrain::Misaimed(Vec2 aim, float degrees) const {
    // The error shrinks as skill grows: with 14 degrees and skill 0.5, the aim is off by up to 7
    // degrees either way.
    return Rotate(aim, Random::Range(-1.0f, 1.0f) * (1 - skill) * degrees);
}

// During the opening grace the body isn't even asked to dash. DashSafe goes through here as well,
// so its dashes also wait.
bool BotBrain::AttackDash(Vec2 direction) { return Clock::Time() >= OpeningGraceUntil && self->TryDash(direction); }

void BotBrain::GoTo(Vec2 point, float speed) {
    const Vec2 way = point - self->Position;
    const float distance = glm::length(way);
    SetMoveDir(distance > 0.001f ? way / distance : Vec2(0.0f));
    // Slows down over the last 0.8 units: 0.4 units away with speed 1, the magnitude is 0.5.
    SetMoveMag(std::min(1.0f, distance / 0.8f) * speed);
}

void BotBrain::RunTo(Vec2 point) {
    GoTo(point, 1);
    SetMoveMag(1);
}

// Tests points at most 0.6 units apart, and at least two. A distance of 1.6 gives 3 steps of about
// 0.53. The start itself isn't tested, and the direction must have length 1 for the distance to be
// right. Without a game there is no ground to ask about, so every path passes.
bool BotBrain::PathSafe(Vec2 from, Vec2 direction, float distance) const {
    if (!game) return true;
    const float wanted = std::ceil(distance / 0.6f);
    // Converting an infinite or NaN float to int is undefined, so such a distance gets two steps.
    const int steps = std::isfinite(wanted) ? std::max(2, static_cast<int>(wanted)) : 2;
    for (int step = 1; step <= steps; ++step)
        if (!game->IsGround(from + direction * (distance * static_cast<float>(step) / static_cast<float>(steps))))
            return false;
    return true;
}

bool BotBrain::DashSafe(Vec2 direction, bool mayGamble) {
    if (!self->DashReady() || Plane::LengthSquared(direction) < 0.0001f) return false;
    const Vec2 way = glm::normalize(direction);
    const float reach = self->DashSpeed * self->DashDuration * 1.7f + 0.6f;
    // A bot that may gamble sometimes dashes although the path fails the test: with a chance of
    // 40% at skill 0 and 20% at skill 0.5.
    if (!PathSafe(self->Position, way, reach) && (!mayGamble || Random::Value() <= 0.6f + 0.4f * skill)) return false;
    const Vec2 aim = Misaimed(way, 14);
    // The movement follows the dash only if the dash happened; otherwise the caller's steering
    // stays as it was.
    if (!AttackDash(aim)) return false;
    Steer(aim, 1);
    return true;
}

NorbleBody* BotBrain::NearestRival(float maxDistance) const {
    NorbleBody* nearest = nullptr;
    for (NorbleBody* other : world->Norbles) {
        // A negative team means that the bot has no team, so everyone is a rival.
        if (other == self || !other->Collides() || (self->Team >= 0 && other->Team == self->Team)) continue;
        const float distance = Plane::Distance(self->Position, other->Position);
        if (distance >= maxDistance) continue;
        // The limit shrinks to the nearest distance so far, so each later find must be strictly
        // closer.
        maxDistance = distance;
        nearest = other;
    }
    return nearest;
}

// Unlike NearestRival, it measures from a given position and takes no account of teams.
NorbleBody* BotBrain::NearestEnemy(Vec2 position, float maxDistance) const {
    NorbleBody* nearest = nullptr;
    for (NorbleBody* other : world->Norbles) {
        const float distance = Plane::Distance(position, other->Position);
        if (other == self || !other->Collides() || distance >= maxDistance) continue;
        maxDistance = distance;
        nearest = other;
    }
    return nearest;
}

NorbleBody* BotBrain::FindThreat(Vec2 position) const {
    for (NorbleBody* other : world->Norbles) { // look for an enemy that is about to ram this bot
        if (other == self || !other->Collides()) continue;
        const Vec2 way = position - other->Position;
        const float distance = glm::length(way);
        if (distance < 0.01f || distance > 3.5f) continue;
        // The part of the other's velocity that points at the position. A speed of 10 at 60
        // degrees off the line closes at 5, which is a threat only during a dash.
        const float closing = glm::dot(other->Velocity, way / distance);
        if (closing > 6 || (other->IsDashing() && closing > 4)) return other;
    }
    for (NorbleBody* other : world->Norbles) { // look for an enemy that charges a meteor at this bot
        if (other == self || !other->Collides() || !other->Ability || !other->Ability->Charging()) continue;
        const Vec2 way = position - other->Position;
        const float distance = glm::length(way);
        // A dot product above 0.8 means that the aim is within about 37 degrees of the position.
        if (distance > 0.01f && distance < 6.5f && glm::dot(other->Ability->AimDirection(), way / distance) > 0.8f)
            return other;
    }
    return nullptr;
}

NorbleBody* BotBrain::Threat() const {
    NorbleBody* found = FindThreat(self->Position);
    return found && self->Team >= 0 && found->Team == self->Team ? nullptr : found;
}

Vec2 BotBrain::Sidestep(const NorbleBody& threat, Vec2 prefer) const {
    // A threat that stands still, such as one charging its ability, has no path to step across, so
    // the line from it to the bot is used.
    const bool moves = Plane::LengthSquared(threat.Velocity) > 0.01f;
    const Vec2 coming = Normalized(moves ? threat.Velocity : self->Position - threat.Position);
    const Vec2 side = Plane::Perpendicular(coming);
    return glm::dot(side, prefer) < 0 ? -side : side;
}

// Reacts with a chance of 30% at skill 0 and 90% at skill 1. True means that the bot is already
// steering aside, whether or not a dash came with it.
bool BotBrain::Dodge(NorbleBody* threat, Vec2 prefer, bool dash) {
    if (!threat || Random::Value() > 0.3f + 0.6f * skill) return false;
    Vec2 aside = Sidestep(*threat, prefer);
    if (!PathSafe(self->Position, aside, 1.6f)) aside = -aside;
    Steer(aside, 1);
    if (dash && Plane::Distance(self->Position, threat->Position) < 2.6f && Random::Chance(0.5f * skill))
        DashSafe(aside, false);
    return true;
}

// The reflex that keeps bots from running off the ground

bool BotBrain::SafeStep(Vec2 position, Vec2 direction, float look) const {
    // The halfway point is tested too, so that a gap before solid ground isn't missed. Needs a
    // game, which Drive has checked.
    return game->IsGround(position + direction * (look * 0.5f)) && game->IsGround(position + direction * look);
}

void BotBrain::GroundReflex() {
    const Vec2 position = self->Position, velocity = self->Velocity;
    if (!game->IsGround(position)) return Escape(position);

    const float speed = glm::length(velocity);
    // Looks 0.3 s ahead along the velocity, because a fast body keeps sliding even when its input
    // points elsewhere.
    const bool aheadOk = speed <= 2 || game->IsGround(position + velocity * 0.3f);
    const Vec2 wish = moveDir * moveMag;
    const Vec2 direction = Plane::LengthSquared(wish) > 0.0004f ? glm::normalize(wish)
                           : speed > 1.5f                       ? velocity / speed
                                                                : Vec2(0.0f);
    if (aheadOk && Plane::LengthSquared(direction) < 0.0001f) return;
    // Faster and more cautious bots look further: speed 5 and caution 0.5 give 0.7 + 0.75 + 0.3 =
    // 1.75 units.
    const float look = 0.14f * speed + 0.75f + 0.6f * caution;
    if (aheadOk && SafeStep(position, direction, look)) return;

    const Vec2 back = speed > 0.1f ? -velocity / speed : Vec2(0.0f);
    float best = -1e30f;
    Vec2 safest{0.0f};
    for (const Vec2 candidate : Compass()) {
        // Normally the safe direction closest to the wish wins. When the bot slides toward a drop,
        // braking weighs more: if wish and velocity both point to +x, then +x scores 1 - 1.6 =
        // -0.6 and -x scores 0.6.
        const float score = glm::dot(direction, candidate) + (aheadOk ? 0 : 1.6f * glm::dot(back, candidate));
        if (score <= best || !SafeStep(position, candidate, look)) continue;
        best = score;
        safest = candidate;
    }
    // A zero vector means that no direction passed. Then the bot brakes if it is sliding out, and
    // otherwise keeps its steering.
    if (safest != Vec2(0.0f))
        Steer(safest, std::max(moveMag, 0.8f));
    else if (!aheadOk)
        Steer(back, 1);
}

void BotBrain::Escape(Vec2 position) {
    float cheapest = 1e30f;
    Vec2 out{0.0f};
    for (const Vec2 direction : Compass()) {
        for (float way = 0.5f; way <= 2.5f; way += 0.5f) {
            // Two points in a row must be ground, so that the bot doesn't head for a sliver.
            if (!game->IsGround(position + direction * way) || !game->IsGround(position + direction * (way + 0.5f)))
                continue;
            // The current direction shifts the cost by at most 0.2 either way. Two directions thus
            // differ by at most 0.4, less than one step of 0.5, so nearer ground wins and moveDir
            // only settles ties.
            const float cost = way - 0.2f * glm::dot(direction, moveDir);
            if (cost < cheapest) {
                cheapest = cost;
                out = direction;
            }
            // Points further along this direction would only cost more.
            break;
        }
    }
    if (out != Vec2(0.0f)) Steer(out, 1);
}
