/*
 * Steers a bot by looking up the section at its y on each thought and running that section's way
 * through. Goals are worked out anew from the present position, so a bot that was pushed or put
 * back continues from where it stands. Only the chosen plank, the lane bias and the parking place
 * are kept between thoughts. Doors, bars and boulders are read from the track, and chance weighted
 * by skill or aggression decides how the bot reacts.
 */
#include "game/minigames/race/RacePlanner.h"

#include "engine/base/Random.h"
#include "game/core/BotBrain.h"
#include "game/core/NorbleBody.h"
#include "game/core/Plane.h"
#include "game/minigames/race/RaceGame.h"
#include "game/minigames/race/RaceTrack.h"

#include <algorithm>
#include <cmath>

namespace {
constexpr Vec2 Onward{0, 1};

void Walk(BotBrain& bot, Vec2 direction, float magnitude) {
    bot.SetMoveDir(direction);
    bot.SetMoveMag(magnitude);
}

// The chance is rolled on each call while the dash is ready: 0.25 at an aggression of 0, 0.6 at 1.
void TryBoost(BotBrain& bot, Vec2 direction) {
    if (bot.Body().DashReady() && Random::Chance(bot.Aggression() * 0.35f + 0.25f)) bot.DashSafe(direction, false);
}

// Calls back with the x of each gap in a row of bumpers that a creature fits through.
template <class Visit> void EachGap(const RaceTrack::BumperRow& row, Visit visit) {
    // The bumpers must be sorted by x. A row at -3.6, 0 and 3.6 gives the gaps -1.8 and 1.8.
    for (std::size_t next = 1; next < row.X.size(); ++next) visit((row.X[next - 1] + row.X[next]) / 2);
    // The free space is measured on the right only and mirrored to the left, so rows must be
    // symmetric about 0.
    const float last = row.X.back() + RaceTrack::BumperRadius, free = RaceTrack::HalfWidth - last;
    if (free <= 2.1f) return;
    visit(last + 0.45f * free);
    visit(-last - 0.45f * free);
}
} // namespace

std::unique_ptr<IBotPlanner> RaceGame::CreateBotPlanner(NorbleBody&) { return std::make_unique<RacePlanner>(*this); }

RacePlanner::RacePlanner(RaceGame& raced) : game(&raced), track(&raced.Track()), laneBias(Random::Range(-1.0f, 1.0f)) {
    const float x = Random::Range(-3.6f, 3.6f);
    park = {x, RaceTrack::FinishY + Random::Range(3.5f, 7.0f)};
}

void RacePlanner::Think(BotBrain& bot) {
    // Cleared on each thought, so a bot stays thin only as long as PassGates keeps asking for it.
    bot.Thin = false;
    if (game->Finished(bot.Body())) return bot.GoTo(park, 0.45f);
    if (bot.Hesitating()) return bot.SetMoveMag(0.2f);

    const Vec2 position = bot.Body().Position;
    switch (RaceTrack::SectionAt(position.y)) {
    case RaceTrack::Section::Start:
        LeaveStart(bot);
        break;
    case RaceTrack::Section::Sweeper:
        PassSweeper(bot);
        break;
    case RaceTrack::Section::Bumpers:
        PassBumpers(bot);
        break;
    case RaceTrack::Section::Planks:
        PassPlanks(bot);
        break;
    case RaceTrack::Section::Gates:
        PassGates(bot);
        break;
    case RaceTrack::Section::Boulders:
        PassBoulders(bot);
        break;
    case RaceTrack::Section::Finish:
        bot.RunTo({Clamp(position.x, -3, 3), 98.4f});
        TryBoost(bot, Onward);
        break;
    }
    bot.UseAbility(bot.NearestRival(2.2f), Onward, bot.Threat() != nullptr);
}

void RacePlanner::LeaveStart(BotBrain& bot) const {
    const Vec2 position = bot.Body().Position;
    // The goal lies on the first bridge, which reaches 1.8 to each side. A bot at x = 3 with a
    // bias of 1 aims for 0.6 + 0.3 = 0.9, the farthest out it can get.
    Vec2 goal(Clamp(position.x, -1, 1) * 0.6f + laneBias * 0.3f, 11.6f);
    // Far from the bridge, close only half of the sideways distance, so that the bots funnel in
    // gradually.
    if (position.y < 6) goal = {(position.x + goal.x) / 2, 9.5f};
    bot.RunTo(goal);
    if (position.y > 0 && position.y < 5 && std::abs(position.x) < 2.5f) TryBoost(bot, goal - position);
}

void RacePlanner::PassSweeper(BotBrain& bot) const {
    const Vec2 position = bot.Body().Position;
    const RaceTrack::Sweeper& sweeper = track->SweeperNear(position.y);
    const float behind = position.y - sweeper.Center.y;  // distance past the hub
    const float side = sweeper.Speed > 0 ? 1.0f : -1.0f; // where the bars move forward along the course
    // Goals are relative to the hub until its center is added below. On the first disc, at y =
    // 17.2 with a positive speed, the bot heads for (2.4, 15), then (2.6, 20.4), then the bridge
    // at y = 26.5. It so rounds the hub on the side where the bars push it onward.
    Vec2 goal(0, 9.3f);
    if (behind < -3.2f)
        goal = {side * 2.4f, -2.2f};
    else if (behind < 2.6f)
        goal = {side * 2.6f, 3.2f};
    else if (behind > 4.6f)
        goal.x = Clamp(position.x, -0.8f, 0.8f);
    goal += sweeper.Center;

    // Too close to the goal there is no direction to normalize.
    const Vec2 way = Plane::Distance(position, goal) > 0.1f ? Normalized(goal - position) : Onward;
    if (Random::Chance(bot.Skill() * 0.45f + 0.55f)) { // skilled bots watch the bars more often
        const bool onDisc = Plane::Distance(position, sweeper.Center) < RaceTrack::Sweeper::Radius + 0.4f;
        bool hitHere = false, hitAhead = false;
        // Looks at the bars now and at steps of 0.16 seconds, up to 0.64 seconds ahead.
        for (int look = 0; look < 5; ++look) {
            const float seconds = 0.16f * static_cast<float>(look);
            hitHere = hitHere || (onDisc && sweeper.ArmDistance(position, seconds) < 1.25f);
            hitAhead = hitAhead || sweeper.ArmDistance(position + way * 1.4f, seconds) < 1.35f;
        }
        if (hitHere) { // get away from the bar, and onward
            // Removing the part of the offset along the bar leaves the direction straight away
            // from it. Right on the bar nothing is left, and the bot just goes on.
            const Vec2 arm = sweeper.NearestArm(position), offset = position - sweeper.Center;
            const Vec2 away = offset - arm * glm::dot(offset, arm);
            Walk(bot, Plane::LengthSquared(away) > 0.01f ? glm::normalize(away) + way * 0.6f : way, 1);
            if (bot.Body().DashReady() && Random::Chance(bot.Skill() * 0.6f)) bot.DashSafe(bot.MoveDir(), false);
            return;
        }
        if (hitAhead) return Walk(bot, -way, 0.25f);
    }
    bot.RunTo(goal);
}

void RacePlanner::PassBumpers(BotBrain& bot) const {
    const Vec2 position = bot.Body().Position;
    const auto rows = RaceTrack::BumperRows();
    // Rows are sorted by y. A row counts as passed 0.2 before its center, so at y = 28.9 the bot
    // already aims for the row at 32.4.
    const auto row = std::find_if(rows.begin(), rows.end(), [&](auto& each) { return each.Y > position.y + 0.2f; });
    if (row == rows.end()) return bot.RunTo({Clamp(position.x, -3.5f, 3.5f), 40.5f});

    float best = 0, least = 1e30f;
    EachGap(*row, [&](float gap) {
        // Prefers near gaps and those close to the middle. From x = 1, the gap at 1.8 costs 0.8 +
        // 0.63 = 1.43 and the one at -1.8 costs 3.43. The random part vanishes at a skill of 1.
        const float cost =
            std::abs(gap - position.x) + 0.35f * std::abs(gap) + Random::Range(0.0f, 0.6f) * (1 - bot.Skill());
        if (cost >= least) return;
        least = cost;
        best = gap;
    });
    bot.RunTo({best, row->Y + 0.8f});
}

void RacePlanner::PassPlanks(BotBrain& bot) {
    const Vec2 position = bot.Body().Position;
    // The choice is kept between thoughts, since choosing anew each time could make the bot waver
    // between bridges. A small chance lets it change its mind.
    if (plank < 0 || Random::Chance(0.02f)) {
        float least = 1e30f;
        for (std::size_t index = 0; index < RaceTrack::PlankX.size(); ++index) {
            const float cost = std::abs(RaceTrack::PlankX[index] - position.x) + Random::Range(0.0f, 0.8f);
            if (cost >= least) continue;
            least = cost;
            plank = static_cast<int>(index);
        }
    }
    const float x = RaceTrack::PlankX[static_cast<std::size_t>(plank)];
    if (position.y < 39.2f && std::abs(position.x - x) > 0.3f)
        return bot.GoTo({x, std::max(position.y, 38.4f)}, 1); // line up in front of the bridge first
    // The sideways part grows with the distance from the bridge's middle, which pulls the bot back
    // before it reaches the edge.
    Walk(bot, {(x - position.x) * 1.6f, 1}, 0.7f + 0.3f * bot.Skill());
}

void RacePlanner::PassGates(BotBrain& bot) const {
    const Vec2 position = bot.Body().Position;
    const auto& gates = track->Gates();
    // A gate stays current until the bot is 0.6 past it, so that it doesn't turn to the next one
    // while still in the opening.
    const auto gate = std::find_if(gates.begin(), gates.end(), [&](auto& each) { return position.y < each.Y + 0.6f; });
    if (gate == gates.end()) return bot.RunTo({Clamp(position.x, -3, 3), 59});

    // An open door is always taken. At a closed one the bot takes the slit, unless the door is
    // more than 1.5 nearer.
    const bool doorMuchNearer = std::abs(position.x - gate->DoorX()) < std::abs(position.x - gate->SlitX()) - 1.5f;
    const bool squeeze = !gate->IsOpen() && !doorMuchNearer;
    const Vec2 before(squeeze ? gate->SlitX() : gate->DoorX(), gate->Y - 1.1f);
    if (position.y < before.y && std::abs(position.x - before.x) > 0.35f) return bot.GoTo(before, 1);
    if (!squeeze && !gate->IsOpen()) return bot.GoTo(before, 0.5f); // wait, the door opens soon
    bot.Thin = squeeze && std::abs(position.y - gate->Y) < 1.7f;
    Walk(bot, {(before.x - position.x) * 2, 1}, 1);
}

void RacePlanner::PassBoulders(BotBrain& bot) const {
    const Vec2 position = bot.Body().Position;
    // At y = 81, a boulder announced for lane 82.5 is within 2 of the bot, so it runs through. At
    // y = 80 only the point 1.6 ahead is threatened, and the bot may hang back instead.
    if (track->BoulderThreat(position, 0.7f)) {
        Walk(bot, Onward, 1);
        if (bot.Body().DashReady() && Random::Chance(bot.Skill() * 0.5f + 0.3f)) bot.DashSafe(Onward, false);
    } else if (track->BoulderThreat(position + Vec2(0, 1.6f), 1.1f) && Random::Chance(bot.Skill() * 0.55f + 0.4f)) {
        Walk(bot, -Onward, 0.2f); // let the boulder pass
    } else {
        bot.RunTo({Clamp(position.x, -3, 3) * 0.7f, 92.4f});
        if (std::abs(position.x) < 3) TryBoost(bot, Onward);
    }
}
