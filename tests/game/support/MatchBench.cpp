/*
 * Plays matches without a screen by stepping clock, rules and scene by hand, and gathers their
 * figures in a table. The constructor seeds the random numbers, fills the seats, hooks counters to
 * the round's events and begins the match. Each frame then advances the clock before anything
 * reads it and ends by updating the extremes. The table keeps a list of values per figure and
 * works out least, mean and most when asked.
 */
#include "tests/game/support/MatchBench.h"

#include "engine/base/Clock.h"
#include "engine/base/Random.h"
#include "engine/scene/Scene.h"
#include "game/core/BotRoster.h"
#include "game/player/norbles/NorbleClasses.h"

#include <algorithm>
#include <cmath>
#include <fmt/format.h>
#include <numeric>

namespace {
// Hands the mode through so that the seeding can sit inside the argument for Played, which is
// evaluated before the Match constructor runs.
GameModeKind Seeded(const MatchBench::Setup& setup) {
    Random::Seed(setup.Seed); // must come before the island is built from random numbers
    return setup.Mode;
}
} // namespace

MatchBench::MatchBench(const Setup& setup) : Played(Seeded(setup), World), frameTime(setup.FrameTime) {
    for (const BotProfile& profile : BotRoster::DrawLineup(setup.Players)) {
        const NorbleCollectionConfig& config = NorbleClasses::Config();
        Seat seat{.NameKey = profile.NameKey,
                  .Class = profile.Style,
                  .Color = profile.Color,
                  .Level = Random::Range(config.BotMinLevel, config.BotMaxLevel + 1),
                  .Driver = setup.WithBots ? SeatDriver::Bot : SeatDriver::Nobody,
                  .Skill = Clamp01(profile.Skill + Random::Range(-0.1f, 0.1f))};
        // The list of bodies is empty only in the first pass, so the player gets the first seat,
        // even when WithBots is false. Level and Skill have been drawn by then, so this choice
        // doesn't change the numbers drawn here.
        if (setup.WithPlayer && Norbles.empty()) {
            seat.Driver = SeatDriver::Player;
            seat.NameKey = "name.you";
        }
        Played.SpawnNorble(seat);
    }

    RoundManager& round = Played.MakeRound();
    round.NorbleEliminated.Add([this](NorbleBody& body, std::string_view, std::string_view) {
        ++Eliminations;
        // Adds 1 if somebody gets the credit and 0 otherwise. It is asked during the event because
        // a hit counts for three seconds only.
        Credited += Round().KnockoutCrediter(&body) != nullptr;
    });
    round.NorbleFell.Add([this](NorbleBody& body, float) {
        ++Falls;
        Credited += Round().KnockoutCrediter(&body) != nullptr;
    });
    Played.Begin(&Told, &Told);
}

MatchBench::~MatchBench() {
    // The bots go first, while the bodies they steer still exist.
    Bots.clear();
    Played.Root().Destroy();
    Scene::EndFrame();
}

void MatchBench::Frame() {
    Clock::Advance(frameTime);
    // Long frames are cut: with a FrameTime of 0.2 the rules advance by at most 0.05 scaled and
    // 0.1 unscaled seconds.
    const float dt = std::min(Clock::Delta(), 0.05f), unscaledDt = std::min(Clock::UnscaledDelta(), 0.1f);
    if (Round().Replica) { // like on a client: without physics
        for (const auto& bot : Bots) bot->Drive(dt);
        World.TickZonesOnly(dt);
        Round().Tick(dt, unscaledDt);
    } else {
        Played.Tick(dt, unscaledDt);
    }
    Scene::Step();
    Scene::EndFrame();
    Watch();
}

void MatchBench::Watch() {
    for (const NorbleBody* body : Norbles) {
        // One infinite or invalid part spoils the whole sum, so a single test covers all four
        // numbers. Once false, the flag stays false.
        Finite = Finite && std::isfinite(body->Position.x + body->Position.y + body->Velocity.x + body->Velocity.y);
        if (body->Collides()) Farthest = std::max(Farthest, glm::length(body->Position));
    }
}

void MatchBench::Run(float seconds) {
    // Half a frame of tolerance absorbs rounding errors in the sum: one second at 1/60 gives 60
    // frames, not 61.
    for (float passed = 0; passed < seconds - frameTime * 0.5f; passed += frameTime) Frame();
}

void MatchBench::SkipCountdown() {
    while (Round().Phase() == RoundPhase::Countdown) Frame();
}

bool MatchBench::RunToResults(float most) {
    for (float passed = 0; passed < most; passed += frameTime) {
        if (Round().Phase() == RoundPhase::Results) return true;
        Frame();
    }
    return false;
}

const RoundTable::Column& RoundTable::Of(std::string_view figure) const {
    // An unknown figure yields this empty column, so its mean, least and most are 0.
    static const Column none;
    const auto found = std::find_if(columns.begin(), columns.end(), [&](auto& c) { return c.Figure == figure; });
    return found != columns.end() ? *found : none;
}

void RoundTable::Add(std::string_view figure, double value) {
    auto found = std::find_if(columns.begin(), columns.end(), [&](auto& column) { return column.Figure == figure; });
    // New columns go to the end, so Text lists the figures in the order of their first use.
    if (found == columns.end()) found = columns.insert(columns.end(), Column{std::string(figure), {}});
    found->Values.push_back(value);
}

void RoundTable::Add(const MatchBench& match) {
    const RoundManager& round = match.Round();
    NorbleList ranked = round.Ranking(), all = match.Norbles;
    // Sorting both copies makes the later comparison ignore the order: it fails only if a body is
    // missing, extra or listed twice.
    std::sort(ranked.begin(), ranked.end());
    std::sort(all.begin(), all.end());
    // Yes or no is stored as 1 or 0, so the mean is a share: 9 ended rounds of 10 give 0.90.
    Add("ended", round.Phase() == RoundPhase::Results);
    Add("ranking complete", ranked == all);
    Add("finite", match.Finite);
    Add("seconds of play", round.PlayTime());
    Add("winners", static_cast<double>(round.Winners().size()));
    Add("eliminated", match.Eliminations);
    Add("falls", match.Falls);
    const int losses = match.Eliminations + match.Falls;
    // A match without losses adds no value here, which avoids a division by zero and leaves this
    // column with fewer rounds than the others.
    if (losses > 0) Add("credited to a hitter", static_cast<double>(match.Credited) / losses);
    Add("farthest from the middle", match.Farthest);
}

double RoundTable::Mean(std::string_view figure) const {
    const auto& values = Of(figure).Values;
    return values.empty() ? 0 : std::accumulate(values.begin(), values.end(), 0.0) / static_cast<double>(values.size());
}
double RoundTable::Least(std::string_view figure) const {
    const auto& values = Of(figure).Values;
    return values.empty() ? 0 : *std::min_element(values.begin(), values.end());
}
double RoundTable::Most(std::string_view figure) const {
    const auto& values = Of(figure).Values;
    return values.empty() ? 0 : *std::max_element(values.begin(), values.end());
}

std::string RoundTable::Text(std::string_view title) const {
    std::string text = fmt::format("{:<28}{:>8}{:>9}{:>9}{:>9}\n", title, "rounds", "least", "mean", "most");
    for (const Column& column : columns)
        text += fmt::format("  {:<26}{:>8}{:>9.2f}{:>9.2f}{:>9.2f}\n", column.Figure, column.Values.size(),
                            Least(column.Figure), Mean(column.Figure), Most(column.Figure));
    return text;
}
