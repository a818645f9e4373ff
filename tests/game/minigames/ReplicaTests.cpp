#include "game/minigames/DropGrabGame.h"
#include "game/minigames/HexFallGame.h"
#include "game/minigames/HotPotatoGame.h"
#include "game/minigames/KingHillGame.h"
#include "game/minigames/RaceGame.h"
#include "game/minigames/RaceTrack.h"
#include "game/minigames/SoccerGame.h"
#include "game/minigames/SumoArena.h"
#include "tests/game/support/ReplicaBench.h"

#include <algorithm>
#include <array>
#include <deque>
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

std::string Bombs(Minigame& game) {
    std::string text;
    for (const HotPotatoGame::Bomb& bomb : dynamic_cast<HotPotatoGame&>(game).Bombs())
        text += bomb.Lit ? fmt::format("{} holds one. ", bomb.Holder ? bomb.Holder->NameKey : "nobody") : "One waits. ";
    return text;
}

std::string Hill(Minigame& game) {
    const auto& hill = dynamic_cast<KingHillGame&>(game);
    return fmt::format("spot {}, then {}, announced {}, owner {}, contested {}", hill.Zone().Spot, hill.Zone().NextSpot,
                       hill.Zone().Announced, hill.Owner() ? hill.Owner()->NameKey : "nobody", hill.Contested());
}

std::string Stones(Minigame& game) {
    const HexTiles& floor = dynamic_cast<HexFallGame&>(game).Floor();
    std::string text = floor.Collapsing ? "collapsing " : "";
    for (const HexTile& tile : floor.All()) text += std::to_string(static_cast<int>(tile.State));
    return text;
}

// Who is how far.
std::string Course(Minigame& game) {
    auto& race = dynamic_cast<RaceGame&>(game);
    std::string text = "through:";
    for (const NorbleBody* norble : race.FinishOrder()) text += " " + norble->NameKey;
    text += ", checkpoints:";
    for (const NorbleBody* norble : race.Round()->Norbles()) text += fmt::format(" {}", race.CheckpointOf(*norble));
    return text;
}

std::string Play(Minigame& game) {
    auto& soccer = dynamic_cast<SoccerGame&>(game);
    std::string text = fmt::format("{} to {}, {}, touches:", soccer.TeamScore(0), soccer.TeamScore(1),
                                   soccer.Paused() ? "paused" : "playing");
    for (const NorbleBody* norble : soccer.Round()->Norbles()) text += fmt::format(" {}", soccer.Touches(*norble));
    return text;
}

TEST(Replica, ShowsTheHostsMatchLate) {
    struct {
        GameModeKind Mode;
        ReplicaBench::Describe Describe;
    } const cases[] = {{GameModeKind::Sumo, Edge},       {GameModeKind::DropGrab, Drops},
                       {GameModeKind::HotPotato, Bombs}, {GameModeKind::KingOfHill, Hill},
                       {GameModeKind::HexFall, Stones},  {GameModeKind::Race, Course},
                       {GameModeKind::Soccer, Play}};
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

// They run by themselves on both sides, and are put right when they drift apart.
TEST(Replica, KeepsBarsAndDoorsInTime) {
    MatchBench host({.Mode = GameModeKind::Race});
    std::deque<std::array<float, 3>> told; // the clock and both angles in each state on the wire
    ReplicaBench replica(host, 0.15f, [&told](Minigame& game) {
        const RaceTrack& track = dynamic_cast<RaceGame&>(game).Track();
        const std::array now{track.Time, track.Sweepers()[0].Angle, track.Sweepers()[1].Angle};
        if (!game.Replica) {
            told.push_back(now);
            return std::string();
        }
        EXPECT_NEAR(now[0], told.front()[0], 0.121f);
        for (const std::size_t angle : {1u, 2u}) EXPECT_NEAR(now[angle], told.front()[angle], Radians(4.1f));
        told.pop_front();
        return std::string();
    });
    while (replica.Frame()) {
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
