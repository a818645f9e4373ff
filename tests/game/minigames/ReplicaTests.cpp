#include "game/minigames/DropGrabGame.h"
#include "game/minigames/SumoArena.h"
#include "tests/game/support/ReplicaBench.h"

#include <algorithm>
#include <fmt/format.h>
#include <gtest/gtest.h>

namespace {
std::string Edge(Minigame& game) {
    const auto& arena = dynamic_cast<const SumoArena&>(*game.Arena());
    return fmt::format("ring {}, warning {}, sudden death {}", arena.OuterRing(), arena.IsWarning(),
                       arena.InSuddenDeath());
}

// Every drop that can be seen, by its number.
std::string Drops(Minigame& game) {
    std::vector<std::string> lines;
    for (const DropField::Drop& drop : dynamic_cast<DropGrabGame&>(game).Field().Drops())
        if (drop.State != DropState::Gone && drop.State != DropState::Collected)
            lines.push_back(fmt::format("{} worth {}", drop.Id, drop.Value));
    std::sort(lines.begin(), lines.end());
    return fmt::format("{}", fmt::join(lines, ", "));
}

TEST(Replica, ShowsTheHostsMatchLate) {
    struct {
        GameModeKind Mode;
        ReplicaBench::Describe Describe;
    } const cases[] = {{GameModeKind::Sumo, Edge}, {GameModeKind::DropGrab, Drops}};
    for (const auto& each : cases) {
        SCOPED_TRACE(static_cast<int>(each.Mode));
        for (const std::uint32_t seed : {1u, 2u, 3u}) {
            MatchBench host({.Mode = each.Mode, .Seed = seed});
            ReplicaBench replica(host, 0.15f, each.Describe);
            while (replica.Frame()) {
            }
            EXPECT_EQ(replica.Differences, std::vector<std::string>());
            EXPECT_GT(replica.States, 30);
            ASSERT_FALSE(replica.Round().Ranking().empty());
            for (std::size_t place = 0; place < host.Norbles.size(); ++place)
                EXPECT_EQ(replica.Round().Ranking()[place]->NameKey, host.Round().Ranking()[place]->NameKey);
        }
    }
}

TEST(Replica, LosesRingAfterRingWithItsHost) {
    MatchBench host({.Players = 3, .WithBots = false});
    ReplicaBench replica(host, 0.3f, Edge);
    while (replica.Frame())
        for (NorbleBody* body : host.Norbles) // they stay in the very middle
            if (body->Collides()) body->Position = Vec2(0.0f);
    EXPECT_EQ(replica.Differences, std::vector<std::string>());
    const IArenaInfo& own = *replica.Game().Arena();
    EXPECT_NEAR(own.CurrentRadius(), host.Game().Arena()->CurrentRadius(), 0.1f);
    EXPECT_LT(own.CurrentRadius(), 1);
}
} // namespace
