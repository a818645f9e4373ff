#include "tests/game/support/MatchBench.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

namespace {
constexpr int Rounds = 200;

RoundTable Play(GameModeKind mode) {
    RoundTable table;
    for (int seed = 1; seed <= Rounds; ++seed) {
        MatchBench match({.Mode = mode, .Seed = static_cast<std::uint32_t>(seed)});
        match.RunToResults();
        table.Add(match);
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
} // namespace
