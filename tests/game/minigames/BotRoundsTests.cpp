#include "game/minigames/SumoArena.h"
#include "tests/game/support/MatchBench.h"

#include <algorithm>
#include <fmt/format.h>
#include <functional>
#include <gtest/gtest.h>

namespace {
constexpr int Rounds = 200;

// Bots play with many seeds. What no mode may do is checked here; the rest is up to the caller.
RoundTable Play(GameModeKind mode, std::string_view name, float reach,
                const std::function<void(const MatchBench&, RoundTable&)>& more = {}) {
    RoundTable table;
    for (int seed = 1; seed <= Rounds; ++seed) {
        MatchBench match({.Mode = mode, .Seed = static_cast<std::uint32_t>(seed)});
        match.RunToResults();
        table.Add(match);
        if (more) more(match, table);
    }
    fmt::print("{}", table.Text(name));
    EXPECT_EQ(table.Least("ended"), 1);
    EXPECT_EQ(table.Least("ranking complete"), 1);
    EXPECT_EQ(table.Least("finite"), 1);
    EXPECT_LT(table.Most("farthest from the middle"), reach);
    return table;
}

TEST(BotRounds, SumoIsDecidedByHits) {
    const RoundTable table = Play(GameModeKind::Sumo, "Sumo", SumoArena::RingRadii[0] + 0.4f);
    EXPECT_EQ(table.Least("winners"), 1);
    EXPECT_GE(table.Least("eliminated"), 7);
    EXPECT_GT(table.Mean("credited to a hitter"), 0.8);
    EXPECT_GT(table.Least("credited to a hitter"), 0.5);
}

TEST(BotRounds, DropsAreHunted) {
    const auto scores = [](const MatchBench& match, RoundTable& into) {
        std::vector<int> drops;
        for (const NorbleBody* body : match.Norbles) drops.push_back(match.Game().Score(*body));
        std::sort(drops.begin(), drops.end());
        into.Add("drops of the last", drops.front());
        into.Add("drops of the first", drops.back());
    };
    const RoundTable table = Play(GameModeKind::DropGrab, "DropGrab", SumoArena::RingRadii[0] + 0.4f, scores);
    EXPECT_EQ(table.Least("winners"), 1);
    EXPECT_GT(table.Mean("drops of the last"), 3);
    EXPECT_GT(table.Mean("drops of the first"), 2 * table.Mean("drops of the last"));
}

TEST(BotRounds, GoTheSameWayWithTheSameSeed) {
    const auto play = [] {
        MatchBench match({.Seed = 42});
        match.RunToResults();
        std::string order = fmt::format("{:.3f} s", match.Round().PlayTime());
        for (const NorbleBody* body : match.Round().Ranking()) order += " " + body->NameKey;
        return order;
    };
    EXPECT_EQ(play(), play());
}
} // namespace
