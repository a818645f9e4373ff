#include "game/minigames/HexFallGame.h"
#include "game/minigames/HotPotatoGame.h"
#include "tests/game/support/MatchBench.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

namespace {
constexpr int Rounds = 200;

using Extra = std::function<void(MatchBench&, RoundTable&)>; // figures of one mode

RoundTable Play(GameModeKind mode, const Extra& extra = {}) {
    RoundTable table;
    for (int seed = 1; seed <= Rounds; ++seed) {
        MatchBench match({.Mode = mode, .Seed = static_cast<std::uint32_t>(seed)});
        match.RunToResults();
        table.Add(match);
        if (extra) extra(match, table);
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
    const RoundTable table = Play(GameModeKind::HotPotato, [](MatchBench& match, RoundTable& figures) {
        const int passes = match.Told.Heard(SfxId::BombPass), explosions = match.Told.Heard(SfxId::Explosion);
        figures.Add("passes per explosion", static_cast<double>(passes) / std::max(explosions, 1));
    });
    fmt::print("{}", table.Text("HotPotato"));
    EXPECT_EQ(table.Least("ended"), 1);
    EXPECT_EQ(table.Least("ranking complete"), 1);
    EXPECT_EQ(table.Least("winners"), 1);
    EXPECT_GT(table.Mean("passes per explosion"), 3);
    EXPECT_LT(table.Most("farthest from the middle"), HotPotatoGame::FenceRadius);
}

TEST(BotRounds, TheHillIsFoughtFor) {
    const RoundTable table = Play(GameModeKind::KingOfHill, [](MatchBench& match, RoundTable& figures) {
        int all = 0;
        for (const NorbleBody* body : match.Norbles) all += match.Game().Score(*body);
        figures.Add("points of all", all);
        figures.Add("points of the winner", match.Game().Score(*match.Round().Ranking().front()));
    });
    fmt::print("{}", table.Text("KingOfHill"));
    EXPECT_EQ(table.Least("ended"), 1);
    EXPECT_EQ(table.Least("ranking complete"), 1);
    EXPECT_EQ(table.Least("winners"), 1);
    EXPECT_GT(table.Mean("credited to a hitter"), 0.5);
    EXPECT_LT(table.Most("farthest from the middle"), 9.5); // the corners lie at 9.3
}

TEST(BotRounds, StonesSinkUnderRunners) {
    const RoundTable table = Play(GameModeKind::HexFall, [](MatchBench& match, RoundTable& figures) {
        figures.Add("stones cracked", match.Told.Heard(SfxId::Crack));
        figures.Add("sudden death", match.Round().IsTimeUp());
    });
    fmt::print("{}", table.Text("HexFall"));
    EXPECT_EQ(table.Least("ended"), 1);
    EXPECT_EQ(table.Least("ranking complete"), 1);
    EXPECT_EQ(table.Least("winners"), 1);
    EXPECT_GT(table.Mean("stones cracked"), 40); // who stands still cracks one and is out
    EXPECT_LT(table.Most("farthest from the middle"), HexTiles().Radius() + 1);
}
} // namespace
