#include "game/minigames/RaceGame.h"
#include "tests/game/support/MatchBench.h"

#include <fmt/format.h>
#include <functional>
#include <gtest/gtest.h>

namespace {
constexpr int Rounds = 200;

using Figures = std::function<void(RoundTable&, const MatchBench&)>;

RoundTable Play(GameModeKind mode, const Figures& figures = {}) {
    RoundTable table;
    for (int seed = 1; seed <= Rounds; ++seed) {
        MatchBench match({.Mode = mode, .Seed = static_cast<std::uint32_t>(seed)});
        match.RunToResults();
        table.Add(match);
        if (figures) figures(table, match);
    }
    return table;
}

TEST(BotRounds, SumoIsDecidedByHits) {
    const RoundTable table = Play(GameModeKind::Sumo);
    fmt::print("{}", table.Text("Sumo"));
    EXPECT_EQ(table.Least("ended"), 1);
    EXPECT_EQ(table.Least("ranking complete"), 1);
    EXPECT_EQ(table.Least("finite"), 1);
    EXPECT_GT(table.Mean("credited to a hitter"), 0.5);
}

TEST(BotRounds, DropsAreHunted) {
    const RoundTable table = Play(GameModeKind::DropGrab);
    fmt::print("{}", table.Text("DropGrab"));
    EXPECT_EQ(table.Least("ended"), 1);
    EXPECT_EQ(table.Least("ranking complete"), 1);
    EXPECT_EQ(table.Least("finite"), 1);
    EXPECT_EQ(table.Least("winners"), 1);
}

TEST(BotRounds, MostRacersFinish) {
    const RoundTable table = Play(GameModeKind::Race, [](RoundTable& into, const MatchBench& match) {
        const auto& race = match.GameAs<RaceGame>();
        double progress = 0;
        for (const NorbleBody* norble : match.Norbles) progress += race.Progress(*norble);
        into.Add("finished", static_cast<double>(race.FinishOrder().size()));
        into.Add("progress of all", progress / static_cast<double>(match.Norbles.size()));
    });
    fmt::print("{}", table.Text("Race"));
    EXPECT_EQ(table.Least("ended"), 1);
    EXPECT_EQ(table.Least("ranking complete"), 1);
    EXPECT_EQ(table.Least("finite"), 1);
    EXPECT_EQ(table.Least("winners"), 1);
    EXPECT_GT(table.Mean("finished"), 4);
    EXPECT_LT(table.Most("farthest from the middle"), 105); // the end of the course
}

TEST(BotRounds, SoccerSeesGoals) {
    const RoundTable table = Play(GameModeKind::Soccer, [](RoundTable& into, const MatchBench& match) {
        const int goals = match.Game().TeamScore(0) + match.Game().TeamScore(1);
        into.Add("goals", goals);
        into.Add("with a goal", goals > 0);
    });
    fmt::print("{}", table.Text("Soccer"));
    EXPECT_EQ(table.Least("ended"), 1);
    EXPECT_EQ(table.Least("ranking complete"), 1);
    EXPECT_EQ(table.Least("finite"), 1);
    EXPECT_GT(table.Mean("with a goal"), 0.95);              // a ball that gets wedged for good would cost many
    EXPECT_LT(table.Most("farthest from the middle"), 11.7); // the back of a goal
}
} // namespace
