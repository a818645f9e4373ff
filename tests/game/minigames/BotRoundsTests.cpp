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

TEST(BotRounds, BombsGoFromHandToHand) {
    const RoundTable table = Play(GameModeKind::HotPotato, [](RoundTable& into, const MatchBench& match) {
        into.Add("passes", match.Told.Heard(SfxId::BombPass));
        into.Add("passes per explosion", static_cast<double>(match.Told.Heard(SfxId::BombPass))
                                             / std::max(match.Told.Heard(SfxId::Explosion), 1));
    });
    fmt::print("{}", table.Text("HotPotato"));
    EXPECT_EQ(table.Least("ended"), 1);
    EXPECT_EQ(table.Least("ranking complete"), 1);
    EXPECT_EQ(table.Least("finite"), 1);
    EXPECT_EQ(table.Least("winners"), 1);
}

TEST(BotRounds, TheHillIsFoughtFor) {
    const RoundTable table = Play(GameModeKind::KingOfHill, [](RoundTable& into, const MatchBench& match) {
        int all = 0, most = 0;
        for (const NorbleBody* body : match.Norbles) {
            all += match.Game().Score(*body);
            most = std::max(most, match.Game().Score(*body));
        }
        into.Add("points of all", all);
        into.Add("points of the best", most);
    });
    fmt::print("{}", table.Text("KingOfHill"));
    EXPECT_EQ(table.Least("ended"), 1);
    EXPECT_EQ(table.Least("ranking complete"), 1);
    EXPECT_EQ(table.Least("finite"), 1);
    EXPECT_EQ(table.Least("winners"), 1);
}

TEST(BotRounds, StonesSinkUnderRunners) {
    const RoundTable table = Play(GameModeKind::HexFall, [](RoundTable& into, const MatchBench& match) {
        into.Add("stones cracked", match.Told.Heard(SfxId::Crack));
        into.Add("stones sunk", match.Told.Heard(SfxId::TileFall));
        into.Add("sudden death", match.Round().IsTimeUp());
    });
    fmt::print("{}", table.Text("HexFall"));
    EXPECT_EQ(table.Least("ended"), 1);
    EXPECT_EQ(table.Least("ranking complete"), 1);
    EXPECT_EQ(table.Least("finite"), 1);
    EXPECT_EQ(table.Least("winners"), 1);
}
} // namespace
