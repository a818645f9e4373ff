#include "engine/base/Log.h"
#include "game/core/NorbleAbility.h"
#include "game/core/Plane.h"
#include "tests/game/support/NetMatchBench.h"

#include <algorithm>
#include <fmt/format.h>
#include <gtest/gtest.h>

namespace {
std::vector<int> Seats(const NorbleList& all, const NorbleList& some) {
    std::vector<int> seats;
    for (const NorbleBody* body : some) seats.push_back(static_cast<int>(std::ranges::find(all, body) - all.begin()));
    return seats;
}

// How far the clients' creatures are from the server's, and how they move there.
struct Closeness {
    double Distance = 0, Samples = 0;
    int Jumps = 0;
    std::vector<Vec2> Before;

    void Look(const NetMatchBench& net) {
        const NetMatchBench::Side& client = net.Client(0);
        if (!client.Net || client.Round().Phase() != RoundPhase::Playing) return Before.clear();
        const bool first = Before.empty();
        Before.resize(client.Played->Norbles.size());
        for (int seat = 0; seat < static_cast<int>(Before.size()); ++seat) {
            const NorbleBody &shown = client.Body(seat), &real = net.Server.Body(seat);
            Vec2& before = Before[static_cast<std::size_t>(seat)];
            if (shown.Collides() && real.Collides()) {
                Distance += Plane::Distance(shown.Position, real.Position);
                ++Samples;
                constexpr float FastestStep = 0.5f; // units in a frame: 30 a second
                const bool back = shown.GhostTimer > 1;
                Jumps += !first && !back && Plane::Distance(shown.Position, before) > FastestStep;
            }
            before = shown.Position;
        }
    }
};

class NetMatch : public testing::TestWithParam<const char*> {};

TEST_P(NetMatch, EndsForAllWithTheSameWinner) {
    NetMatchBench net({.Mode = GetParam(), .Clients = 3});
    Closeness closeness;
    float seconds = 0;
    while (seconds < 400 && net.Server.Round().Phase() != RoundPhase::Results) {
        net.Frame();
        closeness.Look(net);
        seconds += 1 / 60.0f;
    }
    ASSERT_TRUE(net.RunToResults(5));
    const NorbleList& real = net.Server.Played->Norbles;
    for (const auto& client : net.Clients) {
        EXPECT_EQ(Seats(client->Played->Norbles, client->Round().Winners()), Seats(real, net.Server.Round().Winners()));
        EXPECT_EQ(Seats(client->Played->Norbles, client->Round().Ranking()), Seats(real, net.Server.Round().Ranking()));
        for (std::size_t seat = 0; seat < real.size(); ++seat)
            EXPECT_EQ(client->Played->Game()->Score(*client->Played->Norbles[seat]),
                      net.Server.Played->Game()->Score(*real[seat]));
    }
    const double distance = closeness.Distance / closeness.Samples;
    EXPECT_LT(distance, 0.6);
    EXPECT_LE(closeness.Jumps, 3);
    const double heard = net.Client(0).Link.BytesHeard / seconds / 1000;
    fmt::print("{}: {:.0f} s, {:.2f} units apart, {} jumps, {:.1f} kB/s in {:.0f} messages\n", GetParam(), seconds,
               distance, closeness.Jumps, heard, net.Client(0).Link.MessagesHeard / seconds);
}

INSTANTIATE_TEST_SUITE_P(Modes, NetMatch,
                         testing::Values("sumo", "drops", "race", "hotpotato", "koth", "hexfall", "soccer"));
} // namespace
